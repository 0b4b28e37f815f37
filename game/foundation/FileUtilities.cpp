/*
 * Loads, saves, copies and deletes whole files, and builds pictures, checksums and object files on
 * top of that. Names below the data folder or the read-only folder are checked before they become
 * paths; absolute paths and the sources of plain copies are used as given. Object files hold their
 * text in a binary form, so what one call writes has to be read back by its counterpart. Some
 * calls throw on failure while others log and go on, so a caller has to know which kind it uses.
 */
#include "game/foundation/FileUtilities.hpp"

#include <filesystem>

#include "engine/app/AppInfo.hpp"
#include "engine/core/Log.hpp"
#include "engine/data/Files.hpp"
#include "engine/data/Format.hpp"
#include "engine/data/Hash.hpp"
#include "engine/data/Json.hpp"
#include "engine/data/Random.hpp"
#include "game/foundation/StringExtensions.hpp"
#include "game/foundation/crodle/ObjectGraph.hpp"

namespace Core::Utility {
namespace {

namespace fs = std::filesystem;
using PellucorGames::CrodleModule::ObjectGraph::ReadText;
using PellucorGames::CrodleModule::ObjectGraph::WriteText;

constexpr const char* Tag = "FileUtilities";
constexpr const char* IgnoredEnding = ".meta";

// The check comes before the join, so a refused name never becomes a path.
std::string Below(const std::string& folder, const std::string& name) {
  if (!Files::StaysBelow(name)) throw InvalidArgument("\"" + name + "\" leaves its folder");
  return folder + "/" + name;
}

std::string PathOf(const std::string& path, bool isAbsolutePath) {
  return isAbsolutePath ? path : FileUtilities::GetWritablePath(path);
}
std::string ReadShipped(const std::string& name) { return Files::Read(Below(AppInfo::facts.readOnlyFolder, name)); }

// photo.png becomes photo, 32 digits, .png.
std::string Renamed(const std::string& name) {
  // The extension keeps its dot and is the last one alone, ".gz" for "a.tar.gz". A bare ".png"
  // counts as a name without extension and is refused.
  auto ending = fs::path(name).extension().string();
  if (ending.empty()) throw InvalidArgument("\"" + name + "\" has no extension");
  return Replaced(name, ending, "") + Replaced(Random::Guid(), "-", "") + ending;
}

// Compares the resolved paths part by part and throws if the whole source is a prefix of the
// target. From /a/b to /a/b/c is refused, and so is /a/b to itself; /a/bc passes, since "b" and
// "bc" are different parts. The target need not exist yet.
void RefuseFolder(const fs::path& source, const fs::path& target) {
  auto from = fs::weakly_canonical(source), to = fs::weakly_canonical(target);
  auto [end, ignored] = std::mismatch(from.begin(), from.end(), to.begin(), to.end());
  if (end == from.end()) throw InvalidArgument("a folder cannot be copied into itself");
}

}  // namespace

std::string FileUtilities::GetWritablePath(const std::string& name) { return Below(AppInfo::facts.dataFolder, name); }

std::optional<std::string> FileUtilities::LoadFile(const std::string& filePath, bool isAbsolutePath) {
  // False covers an empty path, a missing file and a name that leaves the folder, so PathOf does
  // not throw below.
  if (!IsFileExist(filePath, isAbsolutePath)) return std::nullopt;
  return Files::Read(PathOf(filePath, isAbsolutePath));
}

std::optional<std::string> FileUtilities::LoadFileContent(const std::string& filePath, bool isAbsolutePath) {
  if (filePath.empty()) return std::nullopt;
  try {
    // A missing file and a failed read both end as empty text; the log tells them apart, since the
    // failure alone is written there.
    return LoadFile(filePath, isAbsolutePath).value_or("");
  } catch (const std::exception& fault) {
    LogOf(Tag).Error(fault.what());
    return "";
  }
}

bool FileUtilities::IsFileExist(const std::string& filePath, bool isAbsolutePath) {
  // Checked here first, so that a name leaving the folder answers false instead of throwing from
  // PathOf.
  if (filePath.empty() || (!isAbsolutePath && !Files::StaysBelow(filePath))) return false;
  return Files::Exists(PathOf(filePath, isAbsolutePath));
}

std::string FileUtilities::SaveFile(const std::string& bytes, const std::string& filePath, bool isAbsolutePath) {
  if (filePath.empty()) return {};
  auto path = PathOf(filePath, isAbsolutePath);
  Files::Write(path, bytes);
  return path;
}

void FileUtilities::DeleteFile(const std::string& filePath, bool isAbsolutePath) {
  if (filePath.empty()) return;
  try {
    // With an error code, removing a file that does not exist is no error. A real failure is
    // thrown on the spot so that it shares the log line below with a refused name.
    std::error_code fault;
    fs::remove(PathOf(filePath, isAbsolutePath), fault);
    if (fault) throw Fault(fault.message());
  } catch (const std::exception& fault) {
    LogOf(Tag).Error(fault.what());
  }
}

void FileUtilities::Mkdir(const std::string& folder) {
  // Unlike in DeleteFile, a name that leaves the folder throws to the caller.
  if (!folder.empty()) Files::MakeFolder(GetWritablePath(folder));
}

// A run of forbidden characters, or of dots at the end, becomes one "_".
std::string FileUtilities::SanitizeFileName(const std::string& fileName) {
  // For "a//b.." the two dots are cut first, the double slash gives one "_", and the cut dots add
  // another: "a_b_". A name made of dots alone becomes "_".
  auto isForbidden = [](char c) { return c == '/' || c == '\0'; };
  size_t end = fileName.size();
  while (end > 0 && fileName[end - 1] == '.') --end;
  // Forbidden characters right before the cut dots go with them, so the whole tail gives a single
  // "_": "a/.." becomes "a_", not "a__".
  bool endsWithDots = end < fileName.size();
  while (endsWithDots && end > 0 && isForbidden(fileName[end - 1])) --end;
  std::string name;
  for (size_t i = 0; i < end; ++i)
    if (!isForbidden(fileName[i])) name += fileName[i];
    else if (i == 0 || !isForbidden(fileName[i - 1])) name += '_';
  return StringExtensions::StripVietnameseAccent(endsWithDots ? name + "_" : name);
}

std::string FileUtilities::CopyFile(const std::string& from, std::string to, bool generateRandomName) {
  // The source is read as the path it is, while the target is a name below the data folder. The
  // result is that name, with its random part if one was asked for, not the full path.
  if (from.empty()) return from;
  if (generateRandomName) to = Renamed(to);
  SaveFile(Files::Read(from), to);
  return to;
}

std::string FileUtilities::CopyFileFromStreamingAsset(const std::string& from, std::string to,
                                                      bool generateRandomName) {
  // Outside the try, so a target without an extension throws, whereas a failed read or write is
  // logged. The name is returned in both of the latter cases too.
  if (generateRandomName) to = Renamed(to);
  try {
    SaveFile(ReadShipped(from), to);
  } catch (const std::exception& fault) {
    LogOf(Tag).Error(fault.what());
  }
  return to;
}

void FileUtilities::CopyFilesRecursively(const std::string& source, const std::string& target) {
  // Has to come before the target is made: a target inside the source would turn up in the listing
  // and be copied into itself again and again.
  RefuseFolder(source, target);
  Files::MakeFolder(target);
  for (auto& entry : fs::directory_iterator(source))
    if (entry.is_directory())
      CopyFilesRecursively(entry.path().string(), target + "/" + entry.path().filename().string());
  // Files already at the target are overwritten; those there that the source lacks are left alone.
  for (auto& entry : fs::directory_iterator(source))
    if (entry.is_regular_file() && entry.path().extension() != IgnoredEnding)
      fs::copy_file(entry.path(), fs::path(target) / entry.path().filename(), fs::copy_options::overwrite_existing);
}

Task<Nothing> FileUtilities::CopyFiles(const std::string& source, const std::string& target,
                                       std::function<void(float)> progressCallback) {
  // Captures by value, because the worker may run after the caller's strings are gone. Subfolders
  // are passed over, and the target folder must already exist, as it is not made here.
  return Worker::Run([=] {
    RefuseFolder(source, target);
    for (auto& entry : fs::directory_iterator(source))
      if (entry.is_regular_file() && entry.path().extension() != IgnoredEnding)
        fs::copy_file(entry.path(), fs::path(target) / entry.path().filename(), fs::copy_options::overwrite_existing);
    // Reported once, at the end and on the main thread. If a copy throws, the callback is not
    // called.
    if (progressCallback) MainThread::Post([progressCallback] { progressCallback(100); });
  });
}

std::string FileUtilities::Md5(const std::string& path) {
  return IsFileExist(path) ? Md5OfFile(GetWritablePath(path)) : "";
}
std::string FileUtilities::CreateMD5(const std::string& input) { return StringExtensions::CalculateMD5Hash(input); }

// Despite the parameter's name this reads a file below the data folder and downloads nothing. An
// empty name gives null silently, a missing file null with a log line.
Ref<Texture> FileUtilities::GetTexture(const std::string& url) {
  if (url.empty()) return nullptr;
  if (auto bytes = LoadFile(url)) return Texture::Decode(*bytes);
  LogOf(Tag).Info("Image URL: " + url);
  return nullptr;
}

// The picture's own size counts; the asked one is only the first guess.
Ref<Sprite> FileUtilities::GetCacheSprite(std::string url, int, int) {
  // Names are relative to the data folder, so "/pics/a.png" is looked up as "pics/a.png".
  if (url.starts_with('/')) url.erase(0, 1);
  auto texture = GetTexture(url);
  if (!texture) return nullptr;
  return Sprite::Create(texture, {0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())},
                        {0.5f, 0.5f});
}

// The name is a copy and the slot is shared, because the routine goes on after its caller has
// moved on. Without a picture the slot keeps what it held.
Routine FileUtilities::LoadLocalTexture(std::string url, std::shared_ptr<Ref<Texture>> receivingImage) {
  co_await NextFrame{};
  if (auto texture = GetTexture(url)) *receivingImage = texture;
  else LogOf(Tag).Error("there is no picture \"" + url + "\"");
}

void FileUtilities::SerializeObjectToFile(const std::string& fileContent, const std::string& fileName) {
  SaveFile(WriteText(fileContent), fileName);
}

std::optional<std::string> FileUtilities::DeserializeObjectFromFile(const std::string& fileName) {
  auto bytes = LoadFile(fileName);
  return bytes ? std::optional(ReadText(*bytes)) : std::nullopt;
}

void FileUtilities::ReadAndWriteFile(const std::string& fileName) {
  auto text = ReadShipped(fileName);
  // Drops what stands before the first brace and the very last character: of the nine characters
  // x{"a":1}; the seven of {"a":1} are kept.
  auto brace = text.find('{');
  if (brace == std::string::npos) throw OutOfRange("\"" + fileName + "\" has no brace");
  SerializeObjectToFile(text.substr(brace, text.size() - brace - 1), fileName);
}

void FileUtilities::ReadAndWriteFile2(const std::string& fileName) {
  SerializeObjectToFile(ReadShipped(fileName), fileName);
}

void FileUtilities::ReadObjectFromText(const std::string& text, const Type& type, void* target) {
  // An empty text, like a JSON null below, leaves the target untouched, so
  // DeserializeObjectFromText then returns a default value.
  if (text.empty()) return LogOf(Tag).Warn("Trying to de-serialize object from empty text T_T, wtf man?"), void();
  if (auto json = ParseJson(text); !json.is_null()) JsonReader().Read(json, type, target);
}

// Lays the text out in one pass over its characters, without parsing or checking it. {"a":1}
// becomes three lines, the middle one indented by two spaces. The given indentation precedes every
// line but the first.
std::string FileUtilities::FormatJson(const std::string& str, const std::string& indentation) {
  std::string result;
  int level = 0;
  size_t backslashes = 0;
  bool isQuoted = false;
  // A surplus closing bracket makes the level negative; without the clamp the cast would turn that
  // into a huge count.
  auto newLine = [&] { result += "\n" + indentation + std::string(static_cast<size_t>(std::max(0, level)) * 2, ' '); };
  for (char c : str) {
    bool isOpening = !isQuoted && (c == '{' || c == '['), isClosing = !isQuoted && (c == '}' || c == ']');
    // A closing bracket goes on a new line of its own at the outer level, so the break comes
    // before it; after an opening one or a comma it comes after.
    if (isClosing) --level, newLine();
    result += c;
    if (isOpening) ++level, newLine();
    if (!isQuoted && c == ',') newLine();
    if (!isQuoted && c == ':') result += ' ';
    // A quote counts if an even number of backslashes stands right before it: \" stays inside the
    // string, \\" ends it. The count is updated afterwards, so here it still excludes the current
    // character.
    if (c == '"' && backslashes % 2 == 0) isQuoted = !isQuoted;
    backslashes = c == '\\' ? backslashes + 1 : 0;
  }
  return result;
}

}  // namespace Core::Utility
