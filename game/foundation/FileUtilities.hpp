#pragma once
#include <optional>
#include <string>

#include "engine/core/Table.hpp"
#include "engine/draw/Sprite.hpp"
#include "engine/time/Routine.hpp"
#include "engine/time/Tasks.hpp"

namespace Core::Utility {

// The game's own files. Unless a path is said to be absolute, it is a name below the data folder and stays there.
namespace FileUtilities {

std::string GetWritablePath(const std::string& relativeFilePath);
std::optional<std::string> LoadFile(const std::string& filePath, bool isAbsolutePath = false);
// None for an empty path, empty for a missing file.
std::optional<std::string> LoadFileContent(const std::string& filePath, bool isAbsolutePath = false);
bool IsFileExist(const std::string& filePath, bool isAbsolutePath = false);
// The full path; empty if nothing was written.
std::string SaveFile(const std::string& bytes, const std::string& filePath, bool isAbsolutePath = false);
void DeleteFile(const std::string& filePath, bool isAbsolutePath = false);
void Mkdir(const std::string& folder);
std::string SanitizeFileName(const std::string& fileName);

std::string CopyFile(const std::string& from, std::string to, bool generateRandomName);
// From the read-only data. When that fails, what stands at the target stays.
std::string CopyFileFromStreamingAsset(const std::string& from, std::string to, bool generateRandomName);
inline std::string CopyFileFromStreamingAssetAndroid(const std::string& from, const std::string& to, bool) {
  return CopyFileFromStreamingAsset(from, to, false);
}
void CopyFilesRecursively(const std::string& source, const std::string& target);
Task<Nothing> CopyFiles(const std::string& source, const std::string& target,
                        std::function<void(float percent)> progressCallback);

std::string Md5(const std::string& path);
std::string CreateMD5(const std::string& input);

Ref<Texture> GetTexture(const std::string& url);
Ref<Sprite> GetCacheSprite(std::string url, int textureWidth, int textureHeight);
Routine LoadLocalTexture(std::string url, std::shared_ptr<Ref<Texture>> receivingImage);

// One text in the binary object form.
void SerializeObjectToFile(const std::string& fileContent, const std::string& fileName);
std::optional<std::string> DeserializeObjectFromFile(const std::string& fileName);
void ReadAndWriteFile(const std::string& fileName);   // from the first brace on, without the last character
void ReadAndWriteFile2(const std::string& fileName);  // whole
inline void WriteTxtFile(const std::string& fileName) { ReadAndWriteFile2(fileName); }

// With a warning for an empty text.
void ReadObjectFromText(const std::string& text, const Type& type, void* target);
template <class T>
T DeserializeObjectFromText(const std::string& text) {
  T value{};
  ReadObjectFromText(text, TypeOf<T>(), &value);
  return value;
}
std::string FormatJson(const std::string& str, const std::string& indentation = "");

}  // namespace FileUtilities

}  // namespace Core::Utility
