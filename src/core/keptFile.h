#pragma once

#include <filesystem>
#include <functional>
#include <string_view>

#include "core/files/files.h"
#include "core/formats/json.h"

using DictionaryParser = std::function<Result<Json::Value>(std::string_view)>;

/// Secrets have no copy: one that was deleted would live on in it.
enum class Copies { Kept, None };

/// The dictionary in a file of up to 16 MB; null if it holds none.
Json::Value readDictionary(const std::filesystem::path& file, const DictionaryParser& parse);

/// The same for a small file that the player would miss, such as settings and assignments. As it
/// was at the last start or end of the program that found it whole, it also lies beside itself as
/// "NAME.previous". That takes the place of one that is missing or damaged, which stays as
/// "NAME.broken". One that the player may not read stays as it is. The player is told. Main thread.
Json::Value readKept(const std::filesystem::path& file, const DictionaryParser& parse,
                     Readers readers = Readers::Everyone, Copies copies = Copies::Kept);

/// When the program closes in order, and all is written.
void renewCopies();
