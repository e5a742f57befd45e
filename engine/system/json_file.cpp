/*
 * Gives SharedFile the two functions that turn a value into JSON text and back, along with the
 * settings of the form.
 */
#include "engine/system/json_file.h"

#include "engine/system/data.h"

namespace qn {

JsonFileBase::JsonFileBase(std::string path, bool (*fits)(const Value& stored), JsonForm form)
    : SharedFile(std::move(path), {.write = [=](const Value& value) { return jsonEncode(value, form.indent); },
                                   .read = [fits](const std::string& text) -> Content {
                                     // Whatever is thrown, by the decoder or by fits, becomes the
                                     // reason in the returned content instead of leaving the
                                     // function. A file that parses but has the wrong kind as a
                                     // whole gets a reason that names this kind.
                                     try {
                                       Value stored = jsonDecode(text);
                                       if (fits(stored)) return {std::move(stored), {}};
                                       return {{}, fmt::format("it holds {}", stored.kindName())};
                                     } catch (const std::exception& failure) {
                                       return {{}, failure.what()};
                                     }
                                   },
                                   .keep = form.keep,
                                   .isPart = form.isPart}) {}

}  // namespace qn
