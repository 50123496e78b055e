/*
 * Tries four places in order, three of them counted from the running program's own path, and gives
 * back the first that is a folder.
 */
#include "platform/own_folder.h"

std::filesystem::path find_Own_Folder(const std::filesystem::path& name) {
    std::error_code error;
    const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", error).parent_path();
    for (const std::filesystem::path& place :
         {program / "../share/kova3" / name, program / ".." / name, program / "../../.." / name,
          std::filesystem::path(KOVA3_SOURCES) / name}) {
        if (std::filesystem::is_directory(place, error))
            return std::filesystem::weakly_canonical(place, error);
    }
    // Callers tell a failure by the empty path.
    return {};
}
