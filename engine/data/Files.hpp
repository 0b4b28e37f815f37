#pragma once
#include <string>

#include "engine/core/List.hpp"

namespace engine {

// Whole files. A missing one is a fault (MissingFile), never an empty text.
namespace Files {

bool Exists(const std::string& path);
std::string Read(const std::string& path);
List<std::string> ReadLines(const std::string& path);
// To a temporary file beside it, flushed, then renamed over: at any moment the old or the new content is there. What
// stood there before can be kept under another name. New files and folders are for their owner alone.
void Write(const std::string& path, std::string_view content, const std::string& keepAs = {});
// Temporary files of writes that were cut off.
void DeleteLeftovers(const std::string& folder);
void MakeFolder(const std::string& path);  // and those above it
// A file, or a folder with all in it. What is missing is no fault.
void Delete(const std::string& path);

// For names from stored texts: no two give the same file, and none steers the path.
std::string SafeName(std::string_view name);
// Whether a relative name stays below the folder it is joined to.
bool StaysBelow(std::string_view name);

}  // namespace Files

}  // namespace engine
