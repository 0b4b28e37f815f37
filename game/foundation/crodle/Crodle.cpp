/*
 * Keeps a map of typed values encrypted, either as text in the preferences or as a file in the
 * data folder. Open builds a store and loads it before handing it out; a load decrypts the bytes
 * and has ObjectGraph read them, and a save goes the other way. Both kinds of store share
 * FromBytes and ToBytes, and differ in where the bytes lie and how a damaged original is put
 * aside. An empty result of ToBytes means failure, and then the last saved state is left alone.
 */
#include "game/foundation/crodle/Crodle.hpp"

#include <openssl/evp.h>

#include "engine/app/AppInfo.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Hash.hpp"
#include "engine/data/Preferences.hpp"
#include "engine/data/Random.hpp"
#include "game/foundation/FoundationSettings.hpp"
#include "game/foundation/crodle/Rijndael256.hpp"

namespace PellucorGames::CrodleModule {

ENUMERATION(CrodleError, Unknown, CorruptedFile)

namespace {

constexpr size_t SaltSize = 32;
constexpr int KeyRounds = 1000;
constexpr const char* DamagedEnding = "_damaged";

// Shorter input is filled up with zeros, longer input is cut.
Rijndael256::Block ToBlock(std::string_view bytes) {
  Rijndael256::Block block{};
  std::copy_n(bytes.begin(), std::min(bytes.size(), block.size()), block.begin());
  return block;
}

// The same pass phrase and salt give the same key again, so the salt has to be stored with the
// cipher text.
Rijndael256 CipherOf(const std::string& passPhrase, std::string_view salt) {
  Rijndael256::Block key;
  if (!PKCS5_PBKDF2_HMAC_SHA1(passPhrase.data(), static_cast<int>(passPhrase.size()),
                              reinterpret_cast<const unsigned char*>(salt.data()), static_cast<int>(salt.size()),
                              KeyRounds, static_cast<int>(key.size()), key.data()))
    throw Fault("no key can be derived");
  return Rijndael256(key);
}

class CrodlePrefs : public Crodle {
 public:
  using Crodle::Crodle;

  void Load() {
    auto text = Preferences::GetText(id, "");
    if (text.empty()) return LogOf("Crodle").Warn("No save file found. Creating new one.");
    auto bytes = FromBase64(text);
    // An unreadable text is kept beside the store that takes its place.
    if (!FromBytes(bytes ? *bytes : "")) Preferences::SetText(id + DamagedEnding, text);
  }

  void Save() override {
    auto bytes = ToBytes();
    // A store without values still gives bytes (salt, start block and padding), so empty can only
    // mean that ToBytes failed.
    if (bytes.empty()) return;
    // Holds its own copies of the id and the finished text: the store may change or be gone before
    // the main thread runs it.
    auto keep = [id = id, text = ToBase64(bytes)] { Preferences::SetText(id, text); };
    // At once if it can be: then it is written with all else that has changed with it.
    if (MainThread::IsCurrent()) keep();
    else MainThread::Post(keep);
    MainThread::Post(&Preferences::SaveAside);
  }
};

class CrodlePersistentPath : public Crodle {
 public:
  using Crodle::Crodle;

  std::string Path() const { return AppInfo::facts.dataFolder + "/" + Files::SafeName(id) + ".crodle"; }

  // A missing or empty file gives an empty store and no error callback. Only bytes that are there
  // and cannot be read count as damage.
  void Load() {
    std::string bytes;
    isReadable = Guarded(id, [&] {
      if (Files::Exists(Path())) bytes = Files::Read(Path());
    });
    LogOf("Crodle").DebugFormat("Path: {0}", Path());
    // The next write moves a damaged file there: that takes no room on a full disk.
    if (!bytes.empty() && !FromBytes(bytes)) keepAs = Path() + DamagedEnding;
  }

  void Save() override {
    auto bytes = isReadable ? ToBytes() : "";
    if (bytes.empty()) return;
    try {
      Files::Write(Path(), bytes, keepAs);
      // Reached only after a successful write. If the write throws, the path stays set and the
      // next save tries again to put the damaged file aside.
      keepAs.clear();
    } catch (const std::exception& fault) {
      LogOf("Crodle").Error("CrodlePersistentPath.Save() operation raised an error.", fault);
    }
  }

 private:
  std::string keepAs;
  bool isReadable = true;  // what cannot be read today may be sound, and is not written over
};

// The error callback may run in here, before the caller has the reference to the store.
template <class T>
Ref<T> Open(const std::string& id, CrodleErrorHandler errorCallback, bool autoSave) {
  auto store = New<T>(id, std::move(errorCallback), autoSave);
  store->Load();
  return store;
}

}  // namespace

std::string Encryptor::Encrypt(std::string_view plain, const std::string& passPhrase) {
  auto salt = Random::Bytes(SaltSize), start = Random::Bytes(Rijndael256::BlockSize);
  // Ten bytes of plain text become 96: 32 of salt, 32 of start block, and one block of 32 that
  // holds the text and its padding.
  return salt + start + CipherOf(passPhrase, salt).EncryptChained(plain, ToBlock(start));
}

std::optional<std::string> Encryptor::Decrypt(std::string_view block, const std::string& passPhrase) {
  constexpr size_t HeadSize = SaltSize + Rijndael256::BlockSize;
  // Padding adds at least a byte, so a real store has a cipher block after the 64 bytes of head.
  if (block.size() <= HeadSize) return std::nullopt;
  return CipherOf(passPhrase, block.substr(0, SaltSize))
      .DecryptChained(block.substr(HeadSize), ToBlock(block.substr(SaltSize, Rijndael256::BlockSize)));
}

Ref<Crodle> Crodle::Prefs(const std::string& id, CrodleErrorHandler errorCallback, bool autoSave) {
  return Open<CrodlePrefs>(id, std::move(errorCallback), autoSave);
}

Task<Ref<Crodle>> Crodle::PrefsAsync(const std::string& id, CrodleErrorHandler errorCallback, bool autoSave) {
  // Copies its arguments, as it runs after this call has returned.
  return MainThread::PostTask([=] { return Prefs(id, errorCallback, autoSave); });
}

Ref<Crodle> Crodle::PersistentPath(const std::string& id, CrodleErrorHandler errorCallback, bool autoSave) {
  return Open<CrodlePersistentPath>(id, std::move(errorCallback), autoSave);
}

// With automatic saving each call derives a key and writes the whole store again. For many values
// it is cheaper to turn that off and save once.
void Crodle::Set(const std::string& key, Value value) {
  values.Set(key, std::move(value));
  if (autoSave) Save();
}

// Serves reading and writing alike: the handler also gets CorruptedFile for a value that could not
// be saved.
void Crodle::Report(const char* what, const std::exception& fault) {
  LogOf("Crodle").Error(what, fault);
  if (ErrorCallback) ErrorCallback(CrodleError::CorruptedFile);
}

bool Crodle::FromBytes(std::string_view bytes) {
  try {
    auto plain = Encryptor::Decrypt(bytes, Jorbitt::FoundationSettings::Get().StorePassPhrase);
    if (!plain) throw BadFormat("the store cannot be decrypted");
    // Replaced only once everything has been read, so a store never holds half of its content.
    values = ObjectGraph::Read(*plain);
    return true;
  } catch (const std::exception& fault) {
    values.Clear();
    Report("Error occured at deserialization process", fault);
    return false;
  }
}

std::string Crodle::ToBytes() {
  try {
    // Called for each value that cannot be kept; the others are still written.
    auto tell = [this](const std::exception& fault) { Report("A value is not saved", fault); };
    return Encryptor::Encrypt(ObjectGraph::Write(values, tell), Jorbitt::FoundationSettings::Get().StorePassPhrase);
  } catch (const std::exception& fault) {
    Report("Error occured at serialization process", fault);
    return {};
  }
}

}  // namespace PellucorGames::CrodleModule
