// What the client's account wizard asks: checks while the player types, and the new account with its first character.

#include "engine/base/text.h"
#include "engine/system/data.h"
#include "practice/home_world.h"
#include "practice/routes.h"

namespace qn::practice {
namespace {

/// All of them lead into the one town.
struct World {
  // The table below fills these by position, so their order matters.
  const char *name, *region, *pvpType;
  std::int64_t created, protectedSince;  // seconds since 1970
  bool isPremium = false;
};
constexpr World kWorlds[] = {
    {kWorldName, "Europe", "Open PvP", 1'579'089'600, 1'579'089'600},
    {"Alderfen", "Europe", "Optional PvP", 1'494'849'600, 1'592'222'400},
    {"Thornmere", "North America", "Open PvP", 1'539'604'800, 1'615'809'600},
    {"Cinderholt", "North America", "Hardcore PvP", 1'657'886'400, 1'657'886'400, true},
    {"Marshlight", "South America", "Optional PvP", 1'700'049'600, 1'700'049'600},
};

// One part of each list makes a name: 11 * 7 * 8 = 616 combinations of 5 to 9 letters, such as
// "Al" + "a" + "ra". With a capital only in the beginnings, they all fit the pattern in
// faultOfName().
constexpr const char* kNameBeginnings[] = {"Al", "Bren", "Cor", "Dun", "El", "Fen", "Gar", "Hal", "Is", "Mor", "Os"};
constexpr const char* kNameMiddles[] = {"a", "e", "i", "o", "an", "el", "or"};
constexpr const char* kNameEnds[] = {"dan", "wyn", "ric", "mar", "lin", "ra", "th", "vel"};

// The message in faultOfName() repeats the limits of a name as text, so change both together.
// Sizes are counted in bytes.
constexpr std::size_t kLongestEmail = 64, kShortestName = 2, kLongestName = 29;
constexpr std::size_t kShortestPassword = 10, kLongestPassword = 29;
constexpr int kRefused = 3;
constexpr std::uint16_t kMaleLook = 128, kFemaleLook = 136;

// This searches anywhere in the text: "[a-z]" asks for one such letter at least. An expression for
// the whole text needs \A and \z.
bool matches(std::string_view text, std::string_view expression) { return !regexSearch(text, expression).empty(); }

template <std::size_t N>
std::string oneOf(const char* const (&texts)[N]) {
  return texts[randomNumber(0, N - 1)];
}

Record refusal(const std::string& message) { return {{"errorCode", kRefused}, {"errorMessage", message}}; }

// Each entry is true when its demand is met, "InvalidCharacters" too: there, true means that every
// character is visible ASCII, with no blank. isGoodPassword() depends on this, so an entry with
// the opposite sense would turn good passwords away.
Record requirementsOf(const std::string& password) {
  return {{"PasswordLength", password.size() >= kShortestPassword && password.size() <= kLongestPassword},
          {"HasLowerCase", matches(password, "[a-z]")},
          {"HasUpperCase", matches(password, "[A-Z]")},
          {"HasNumber", matches(password, "[0-9]")},
          {"InvalidCharacters", std::ranges::all_of(password, [](char c) { return c > ' ' && c <= '~'; })}};
}

// Every entry has to be true. "Abcdefghi1" passes, with 10 characters, both cases and a digit;
// without the "1" it fails twice, for its length and for the missing number.
bool isGoodPassword(const std::string& password) {
  return std::ranges::all_of(requirementsOf(password), [](const auto& each) { return each.second.flag(); });
}

// The wizard's single checks reserve nothing. create() therefore runs the same fault functions
// again, and a name or address taken in the meantime is still refused.
class NewAccounts : public Routes {
  void start() override {
    serveJson("/create-account", [this](const Record& request) { return answer(request); });
  }

  Record answer(const Record& request) {
    const std::string& type = request.get("type").text();
    if (type == "getaccountcreationstatus") return {{"RecommendedWorld", kWorldName}, {"Worlds", worlds()}};
    if (type == "generatecharactername") return {{"GeneratedName", freeName()}};
    if (type == "checkcharactername") return verdict("IsAvailable", faultOfName(request.get("CharacterName").text()));
    if (type == "checkemail") return verdict("IsValid", faultOfEmail(request.get("Email").text()));
    if (type == "createaccountandcharacter") return verdict("Success", create(request));
    // Unknown types leave here, so what follows handles "checkpassword" alone. It answers with the
    // single demands too, not with one fault as the other checks do.
    if (type != "checkpassword") return refusal("The practice world knows nothing of that.");
    const std::string& password = request.get("Password1").text();
    return {{"PasswordValid", isGoodPassword(password)}, {"PasswordRequirements", requirementsOf(password)}};
  }

  // An empty fault means success: verdict("IsValid", "") gives only IsValid = true. Otherwise the
  // reply has the error code and message, and the same field as false.
  static Record verdict(const char* name, const std::string& fault) {
    Record reply = fault.empty() ? Record() : refusal(fault);
    reply.set(name, fault.empty());
    return reply;
  }

  static List worlds() {
    List worlds;
    for (const World& world : kWorlds)
      worlds.push_back(Record{{"Name", world.name},
                              {"Region", world.region},
                              {"PvPType", world.pvpType},
                              {"CreationDate", world.created},
                              {"PremiumOnly", world.isPremium ? 1 : 0},
                              {"BattlEyeActivationTimestamp", world.protectedSince},
                              {"BattlEyeInitiallyActive", world.protectedSince == world.created ? 1 : 0}});
    return worlds;
  }

  std::string freeName() {
    std::string name;
    // The empty name is refused as too short, so at least one is drawn. After 100 tries the last
    // one is given even if it is taken, and create() would then refuse it.
    for (int tries = 0; tries < 100 && !faultOfName(name).empty(); ++tries)
      name = oneOf(kNameBeginnings) + oneOf(kNameMiddles) + oneOf(kNameEnds);
    return name;
  }

  // Each gives what is wrong, or nothing.

  std::string faultOfName(const std::string& name) {
    // Only letters and single blanks get through, which keeps slashes and dots out of the file's
    // name. "Al Dun" passes; "al", "Al " and "Al  Dun" do not.
    if (name.size() < kShortestName || name.size() > kLongestName) return "A name has 2 to 29 letters.";
    // It becomes the name of a file.
    if (!matches(name, R"(\A[A-Z][A-Za-z]*( [A-Za-z]+)*\z)"))
      return "Begin with a capital, and put one blank between words.";
    // The roster is asked as well, since a script may have renamed somebody there. The guarded
    // character's name is refused whether or not he exists yet.
    const bool isTaken = server().accounts().hasCharacter(name) || server().game().roster().characterNamed(name) ||
                         equalsIgnoringCase(name, kGuardedCharacter);
    return isTaken ? "This name is taken." : "";
  }

  std::string faultOfEmail(const std::string& email) {
    if (email.size() > kLongestEmail || !matches(email, R"(\A[\w.+-]+@[A-Za-z0-9-]+(\.[A-Za-z0-9-]+)+\z)"))
      return "This is not an e-mail address.";
    return server().accounts().hasAccount(email) ? "This address has an account already." : "";
  }

  std::string create(const Record& request) {
    // The field names differ from those of the checks, "EMail" for "Email" and "Password" for
    // "Password1", so they cannot be shared.
    const std::string &email = request.get("EMail").text(), &password = request.get("Password").text();
    const std::string &name = request.get("CharacterName").text(), &sex = request.get("CharacterSex").text();
    // Both are worked out before the loop begins; if both are wrong, the address is reported.
    for (const std::string& fault : {faultOfEmail(email), faultOfName(name)})
      if (!fault.empty()) return fault;
    if (!isGoodPassword(password)) return "The password is too weak.";
    if (sex != "male" && sex != "female") return "A character is male or female.";
    const std::string& world = request.get("CharacterWorld").text();
    if (std::ranges::none_of(kWorlds, [&](const World& each) { return each.name == world; }))
      return "There is no such world.";
    // The first step that changes anything. All checks stand above it, so a refused request leaves
    // no half-made account.
    if (!server().accounts().add(email, "", password, {name})) return "The account cannot be kept.";

    Characters& characters = server().game().characters();
    characters.read({name});
    // A copy, so the world and the outfit count only once save() has taken them. read() has to
    // come first, for the new name to be found.
    Character character = *characters.named(name);
    // The chosen world is only remembered with the character.
    character.topics.set(kHomeWorld, world);
    character.outfit.type = sex == "male" ? kMaleLook : kFemaleLook;
    characters.save(character);
    server().game().roster().enroll(email, {name});
    return "";
  }
};

}  // namespace

ROUTES(new_accounts, NewAccounts)

}  // namespace qn::practice
