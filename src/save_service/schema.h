#pragma once

#include "save_service/database.h"

#include <memory>
#include <span>

/// Each step takes the database from one version to the next. Data are in use: a step that has been released is never
/// changed, a new one is added at the end.
std::span<const char* const> get_Schema_Steps();

/// Opens the database of a folder, and brings an older one up to date after a copy of it has been put aside.
std::unique_ptr<database> open_Saves(const std::filesystem::path& folder);
