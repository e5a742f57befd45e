/*
 * Writes and reads the messages that open a connection, for both the client's and the server's
 * side. A login has a readable head and then a block as long as the RSA key, which endBlock closes
 * and readBlock opens. The login server replies with a run of answers, each an opcode and its
 * fields, which readLoginAnswers takes apart and passes to handlers. Fields carry no tags, so a
 * writer and its reader must test the same features in the same order; a change to one needs the
 * same change in the other.
 */
#include "engine/protocol/login.h"

#include <fmt/format.h>

#include <cmath>

#include "engine/base/clock.h"
#include "engine/base/translate.h"
#include "engine/protocol/numbers.h"
#include "engine/protocol/typed_values.h"
#include "engine/system/data.h"

namespace qn {

namespace {

/// Pads what was written since `start` to one RSA block, and encrypts it. False when it is too long for that.
bool endBlock(OutputMessage& out, std::size_t start, const RsaKey& key, bool encrypted) {
  // With a 1024-bit key a block has 128 bytes, so 60 used bytes get 68 random ones behind them.
  // The padding is added even when encrypted is false, because readBlock takes key.size() bytes
  // either way.
  const std::size_t used = out.size() - start;
  if (used > key.size()) return false;
  out.addBytes(randomBytes(key.size() - used));
  if (!encrypted) return true;
  std::string block = out.bytes().substr(start);
  if (!key.encrypt(block)) return false;
  out.bytes().replace(start, block.size(), block);
  return true;
}

// The returned text still has its leading 0, when encrypted, and the random filling. Callers skip
// the first and stop reading before the second.
std::string readBlock(InputMessage& in, const RsaKey& key, bool encrypted) {
  std::string block(in.getBytes(key.size()));
  // Writers put a 0 first, so another first byte shows that the block was made for a different
  // key.
  if (encrypted && (!key.decrypt(block) || block.front() != 0))
    throw BrokenMessage("a login encrypted for another server");
  return block;
}

// Some client versions share a protocol number. Those also send their client version.
int clientVersionIn(InputMessage rest, int protocolVersion) {
  // rest is a copy, so looking ahead leaves the caller's position alone. Older clients have a
  // signature at this place, so the number counts only from 980 to 9999 and when it maps to the
  // same protocol. With protocol 971 a 980 is taken, while 981 belongs to 973 and is refused.
  if (rest.unread() < sizeof(std::uint32_t)) return protocolVersion;
  const auto version = rest.get<std::uint32_t>();
  return version >= 980 && version < 10'000 && protocolVersionOf(static_cast<int>(version)) == protocolVersion
             ? static_cast<int>(version)
             : protocolVersion;
}

// The login server's answers.
enum Answer : std::uint8_t {
  kError = 10,
  kErrorNew = 11,
  kTokenSuccess = 12,
  kTokenError = 13,
  kUpdate = 17,
  kMotd = 20,
  kUpdateNeeded = 30,
  kSessionKey = 40,
  kCharacterList = 100,
  kExtendedCharacterList = 101
};

// Up to these versions the list names each character's world anew, and counts premium days.
constexpr int kLastWithoutWorlds = 1010, kLastWithDays = 1077;
constexpr std::int64_t kDay = 86400;
constexpr std::uint32_t kEndless = 65535;

/// An IPv4 address as it travels, its first part in the first byte: "127.0.0.1".
std::uint32_t ipNumber(std::string_view text) {
  std::uint32_t address = 0;
  int shift = 0;
  for (std::string_view part : split(text, '.')) {
    if (shift > 24) break;
    address |= static_cast<std::uint32_t>(std::clamp(toNumber(part).value_or(0), 0.0, 255.0)) << shift;
    shift += 8;
  }
  return address;
}

std::string ipText(std::uint32_t address) {
  return fmt::format("{}.{}.{}.{}", address & 0xFF, address >> 8 & 0xFF, address >> 16 & 0xFF, address >> 24);
}

std::vector<CharacterEntry> readCharacters(InputMessage& in) {
  std::vector<CharacterEntry> characters;
  // The layout depends on the dialect's version, while readAccount goes by the protocol number.
  // The two can differ, as with client 980 and protocol 971.
  if (in.dialect().version <= kLastWithoutWorlds) {
    for (int count = in.get<std::uint8_t>(); count > 0; --count) {
      CharacterEntry& entry = characters.emplace_back();
      entry.name = in.getText();
      entry.worldName = in.getText();
      entry.worldIp = ipText(in.get<std::uint32_t>());
      entry.worldPort = in.get<std::uint16_t>();
      if (in.dialect().has(Feature::GamePreviewState)) entry.previewState = in.get<std::uint8_t>();
    }
    return characters;
  }
  std::map<std::uint8_t, CharacterEntry> worlds;
  for (int count = in.get<std::uint8_t>(); count > 0; --count) {
    CharacterEntry& world = worlds[in.get<std::uint8_t>()];
    world.worldName = in.getText();
    world.worldIp = in.getText();
    world.worldPort = in.get<std::uint16_t>();
    world.previewState = in.get<std::uint8_t>();
  }
  for (int count = in.get<std::uint8_t>(); count > 0; --count) {
    // A character whose world is not in the list is shown without one.
    const auto world = worlds.find(in.get<std::uint8_t>());
    // The world's entry is copied as a start, so several characters can share one world.
    CharacterEntry& entry = characters.emplace_back(world == worlds.end() ? CharacterEntry() : world->second);
    entry.name = in.getText();
  }
  return characters;
}

AccountRecord readAccount(InputMessage& in, int protocolVersion) {
  AccountRecord account;
  if (protocolVersion <= kLastWithDays) {
    account.premDays = in.get<std::uint16_t>();
    account.subStatus =
        static_cast<std::uint8_t>(account.premDays > 0 ? SubscriptionStatus::Premium : SubscriptionStatus::Free);
    return account;
  }
  account.status = in.get<std::uint8_t>();
  account.subStatus = in.get<std::uint8_t>();
  const std::int64_t end = in.get<std::uint32_t>();
  // Other values of end are Unix times, and a begun day counts as a whole one: 90000 seconds ahead
  // is 1.04 days and becomes 2. An end in the past gives 0 or less.
  account.premDays = end == 0 || end == kEndless
                         ? end
                         : static_cast<std::int64_t>(std::ceil(static_cast<double>(end - unixTime()) / kDay));
  return account;
}

// A missing handler is skipped, but the arguments were already read from the message by then, so
// the position stays right. type_identity_t lets the handler alone decide A, and the values
// convert to it.
template <class... A>
void answer(const std::function<void(A...)>& handler, std::type_identity_t<A>... values) {
  if (handler) handler(values...);
}

}  // namespace

// A version that is not in the table is its own protocol number. One number can have both roles:
// client 1002 speaks protocol 980, while client 980 speaks 971.
int protocolVersionOf(int clientVersion) {
  static constexpr std::pair<int, int> others[] = {{980, 971}, {981, 973}, {982, 974},  {983, 975}, {984, 976},
                                                   {985, 977}, {986, 978}, {1001, 979}, {1002, 980}};
  for (const auto& [client, protocol] : others)
    if (client == clientVersion) return protocol;
  return clientVersion;
}

std::optional<OutputMessage> writeAccountLogin(const AccountLogin& login, const Dialect& dialect, const RsaKey& key) {
  OutputMessage out(dialect);
  out.add(kAccountLoginOpcode);
  out.add(login.systemId);
  out.add(login.protocolVersion);
  if (dialect.has(Feature::GameClientVersion)) out.add(login.clientVersion);
  if (dialect.has(Feature::GameContentRevision)) {
    // Two 16-bit numbers fill the same four bytes as the signature in the other branch.
    out.add(login.contentRevision);
    out.add(std::uint16_t{0});
  } else {
    out.add(login.definitionsSignature);
  }
  out.add(login.spritesSignature);
  out.add(kPictureSignature);
  if (dialect.has(Feature::GamePreviewState)) out.add(std::uint8_t{0});

  const std::size_t start = out.size();
  const bool encrypted = dialect.has(Feature::GameLoginPacketEncryption);
  if (encrypted) {
    // Keeps the block's value below the modulus, and lets the reader see that its key fits.
    out.add(std::uint8_t{0});
    writeTo(out, login.xteaKey);
  }
  if (dialect.has(Feature::GameAccountNames)) {
    out.addText(login.account);
  } else {
    const std::optional<double> number = toNumber(login.account);
    // Tested before the cast, which is undefined for a double out of range. "1.5", "-1" and
    // "4294967296" all end the login here.
    if (!number || *number < 0 || *number > 0xFFFFFFFF || *number != std::floor(*number)) return std::nullopt;
    out.add(static_cast<std::uint32_t>(*number));
  }
  out.addText(login.password);
  if (!endBlock(out, start, key, encrypted)) return std::nullopt;

  if (dialect.has(Feature::GameOGLInformation)) {
    out.add(std::uint8_t{1});
    out.add(std::uint8_t{1});
    out.addText(dialect.version >= 1072 ? login.rendererVendor + " " + login.renderer : login.renderer);
    out.addText(login.rendererVersion);
  }
  if (dialect.has(Feature::GameAuthenticator)) {
    // The second block has its own leading 0 and its own padding, and is encrypted whatever the
    // first one was.
    const std::size_t second = out.size();
    out.add(std::uint8_t{0});
    out.addText(login.authenticatorToken);
    if (dialect.has(Feature::GameSessionKey)) out.add(std::uint8_t{login.stayLogged});
    if (!endBlock(out, second, key, true)) return std::nullopt;
  }
  return out;
}

AccountLogin readAccountLogin(std::string_view message, const RsaKey& key) {
  AccountLogin login;
  InputMessage start(message);
  if (start.get<std::uint8_t>() != kAccountLoginOpcode) throw BrokenMessage("not a login");
  login.systemId = start.get<std::uint16_t>();
  login.protocolVersion = start.get<std::uint16_t>();
  // The dialect depends on the client version, which stands in the message itself. It is looked up
  // ahead here, and the field is read again in its turn below.
  login.clientVersion = static_cast<std::uint32_t>(clientVersionIn(start, login.protocolVersion));

  const Dialect dialect = Dialect::of(static_cast<int>(login.clientVersion));
  // start has taken 5 bytes (1 + 2 + 2). What remains is opened anew, now that the features are
  // known.
  InputMessage in(message.substr(message.size() - start.unread()), dialect);
  if (dialect.has(Feature::GameClientVersion)) login.clientVersion = in.get<std::uint32_t>();
  if (dialect.has(Feature::GameContentRevision)) {
    login.contentRevision = in.get<std::uint16_t>();
    in.get<std::uint16_t>();
  } else {
    login.definitionsSignature = in.get<std::uint32_t>();
  }
  login.spritesSignature = in.get<std::uint32_t>();
  in.get<std::uint32_t>();
  if (dialect.has(Feature::GamePreviewState)) in.get<std::uint8_t>();

  const bool encrypted = dialect.has(Feature::GameLoginPacketEncryption);
  const std::string opened = readBlock(in, key, encrypted);
  InputMessage block(opened, dialect);
  if (encrypted) {
    block.get<std::uint8_t>();
    readFrom(block, login.xteaKey);
  }
  // An account number becomes text, so login.account has one form for all versions.
  login.account = dialect.has(Feature::GameAccountNames) ? std::string(block.getText())
                                                         : std::to_string(block.get<std::uint32_t>());
  login.password = block.getText();

  if (dialect.has(Feature::GameOGLInformation)) {
    in.get<std::uint16_t>();
    // From version 1072 on, the writer joins vendor and renderer in this one text, and they are
    // not split again.
    login.renderer = in.getText();
    login.rendererVersion = in.getText();
  }
  if (dialect.has(Feature::GameAuthenticator)) {
    const std::string second = readBlock(in, key, true);
    InputMessage token(second, dialect);
    token.get<std::uint8_t>();
    login.authenticatorToken = token.getText();
    if (dialect.has(Feature::GameSessionKey)) login.stayLogged = token.get<bool>();
  }
  return login;
}

// No features are asked here: the fields are the same for each version, and the block is encrypted
// in every case.
std::optional<OutputMessage> writeWorldLogin(const WorldLogin& login, const RsaKey& key) {
  OutputMessage out;
  out.add(kWorldLoginOpcode);
  out.add(login.systemId);
  out.add(login.protocolVersion);
  const std::size_t start = out.size();
  out.add(std::uint8_t{0});
  writeTo(out, login.xteaKey);
  if (!endBlock(out, start, key, true)) return std::nullopt;
  return out;
}

WorldLogin readWorldLogin(std::string_view message, const RsaKey& key) {
  WorldLogin login;
  InputMessage in(message);
  if (in.get<std::uint8_t>() != kWorldLoginOpcode) throw BrokenMessage("not a login");
  login.systemId = in.get<std::uint16_t>();
  login.protocolVersion = in.get<std::uint16_t>();
  const std::string opened = readBlock(in, key, true);
  InputMessage block(opened);
  block.get<std::uint8_t>();
  readFrom(block, login.xteaKey);
  return login;
}

// Answers follow each other without a length of their own. Each case must therefore read its whole
// body, even a byte that nobody uses, or the next opcode would be taken from the wrong place.
void readLoginAnswers(InputMessage& in, int protocolVersion, const LoginAnswers& answers) {
  while (in.unread() > 0) {
    const auto opcode = in.get<std::uint8_t>();
    switch (opcode) {
      case kError:
      case kErrorNew:
        answer(answers.onLoginError, std::string(in.getText()));
        break;
      case kMotd:
        answer(answers.onMotd, std::string(in.getText()));
        break;
      case kSessionKey:
        answer(answers.onSessionKey, std::string(in.getText()));
        break;
      case kUpdate:
        answer(answers.onUpdateNeeded, std::string(in.getText()));
        break;
      case kUpdateNeeded:
        answer(answers.onLoginError, tr("Client needs update."));
        break;
      case kTokenSuccess:
        in.get<std::uint8_t>();
        break;
      case kTokenError:
        in.get<std::uint8_t>();
        answer(answers.onLoginError, tr("Invalid authenticator token."));
        break;
      case kCharacterList: {
        const std::vector<CharacterEntry> characters = readCharacters(in);
        const AccountRecord account = readAccount(in, protocolVersion);
        // This list has no layout text; an empty one lets both kinds of list share a handler.
        answer(answers.onCharacterList, toValue(characters), toValue(account), std::string());
        break;
      }
      case kExtendedCharacterList: {
        const Value characters = readTypedTable(in);
        const Value account = readTypedTable(in);
        answer(answers.onCharacterList, characters, account, std::string(in.getText()));
        break;
      }
      default:
        // The length of such a body is not known here, so the handler gets the message along with
        // the opcode.
        if (answers.onOpcode) answers.onOpcode(opcode, in);
    }
  }
}

void writeLoginError(OutputMessage& out, std::string_view text) {
  out.add<std::uint8_t>(kError);
  out.addText(text);
}
void writeMotd(OutputMessage& out, std::string_view text) {
  out.add<std::uint8_t>(kMotd);
  out.addText(text);
}
void writeSessionKey(OutputMessage& out, std::string_view key) {
  out.add<std::uint8_t>(kSessionKey);
  out.addText(key);
}

void writeCharacterList(OutputMessage& out, int protocolVersion, const std::vector<CharacterEntry>& characters,
                        const AccountRecord& account) {
  // The count travels in one byte, which is checked before anything is written. With 255
  // characters the loops below still end, since i has to reach 255 and no more.
  if (characters.size() > 0xFF) throw BrokenMessage("too many characters for a message");
  const auto count = static_cast<std::uint8_t>(characters.size());
  out.add<std::uint8_t>(kCharacterList);
  if (out.dialect().version <= kLastWithoutWorlds) {
    out.add(count);
    for (const CharacterEntry& entry : characters) {
      out.addText(entry.name);
      out.addText(entry.worldName);
      out.add(ipNumber(entry.worldIp));
      out.add(entry.worldPort);
      if (out.dialect().has(Feature::GamePreviewState)) out.add(entry.previewState.value_or(0));
    }
  } else {
    // Each character with a world of its own: readers cannot tell the difference.
    out.add(count);
    for (std::uint8_t i = 0; i < count; ++i) {
      // The index serves as the world's id, and the second list repeats it to join each character
      // to its world.
      out.add(i);
      out.addText(characters[i].worldName);
      out.addText(characters[i].worldIp);
      out.add(characters[i].worldPort);
      out.add(characters[i].previewState.value_or(0));
    }
    out.add(count);
    for (std::uint8_t i = 0; i < count; ++i) {
      out.add(i);
      out.addText(characters[i].name);
    }
  }
  if (protocolVersion <= kLastWithDays) {
    // Days that do not fit 16 bits are clamped: 70000 is sent as 65535, and -3 as 0. The status is
    // not sent, as readAccount derives it from the days.
    out.add(static_cast<std::uint16_t>(std::clamp<std::int64_t>(account.premDays, 0, 0xFFFF)));
    return;
  }
  out.add(account.status);
  out.add(account.subStatus);
  // 0 and kEndless are sent unchanged, and readAccount keeps them so. 30 days become the present
  // time plus 2592000 seconds; as the reader rounds up, a few seconds on the way still leave 30.
  const bool counted = account.premDays != 0 && account.premDays != kEndless;
  out.add(static_cast<std::uint32_t>(counted ? unixTime() + account.premDays * kDay : account.premDays));
}

void writeExtendedCharacterList(OutputMessage& out, const Value& characters, const Value& account,
                                std::string_view layout) {
  out.add<std::uint8_t>(kExtendedCharacterList);
  writeTypedTable(out, characters);
  writeTypedTable(out, account);
  out.addText(layout);
}

}  // namespace qn
