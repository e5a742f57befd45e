#pragma once

#include <string>
#include <vector>

#include "engine/base/class.h"
#include "engine/html/element.h"

namespace qn {

struct Locale;

/// Whose values template code works with: "self" is the controller, "target" the widget, and a row has its own names.
struct ExpressionScope {
  Object* self;
  Widget* target;
  const RowValues* row;
};

/// A chain of names, such as "item.name", that can be read without the interpreter.
struct ValuePath {
  static constexpr int kSelf = -1, kTarget = -2;
  /// One name of the path, with a cache of its look-up in the class that was read last.
  struct Step {
    Name name;
    mutable const Class* type = nullptr;
    mutable const Member* member = nullptr;
    bool read(Object& object, Value& to) const;
  };
  int root;  // one of these, or the position of a row's value
  std::vector<Step> steps;
  /// False when the path needs the interpreter, for instance to raise an error.
  bool read(const ExpressionScope& scope, Value& to) const;
};

/// Template code that gives a value, compiled once for all widgets that use it.
class Expression : public RefCounted {
 public:
  /// Throws what the compiler says.
  Expression(std::string text, const std::string& source, const std::vector<std::string>& rowNames);

  const std::string& text() const { return text_; }
  /// Throws when it fails.
  Value evaluate(const ExpressionScope& scope) const;

  /// The last inputs of an expression that calls nothing but `tr`: while they stay the same, so does its value.
  class Memory {
   public:
    /// False when the value is certainly the same as last time.
    bool mayDiffer(const Expression& expression, const ExpressionScope& scope);

   private:
    std::vector<Value> read_;
    std::shared_ptr<const Locale> locale_;
    bool isFresh_ = true;
  };

 private:
  void findPaths(const std::vector<std::string>& rowNames);

  std::string text_;
  Ref<Callable> code_;
  std::vector<ValuePath> paths_;
  bool isPath_ = false;          // nothing but one path
  bool dependsOnPaths_ = false;  // and on nothing else
};

/// The name of a variable or field with which a text begins; empty: none.
std::string_view leadingName(std::string_view text);
/// The parameters of template code, from a row's names.
std::vector<std::string> templateParameters(std::initializer_list<const char*> first,
                                            const std::vector<std::string>& rowNames);
/// Calls template code that was compiled with such parameters.
Value callTemplateCode(Callable& code, std::initializer_list<Value> first, const RowValues* row);

}  // namespace qn
