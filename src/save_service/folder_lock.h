#pragma once

#include <filesystem>

/// One service at a time keeps the saves of a folder. A second one says where the first listens, and takes its place
/// when it ends: two games can be open, and the one that is closed last keeps its service.
class folder_lock {
public:
    explicit folder_lock(const std::filesystem::path& folder);
    ~folder_lock();
    folder_lock(const folder_lock&) = delete;
    folder_lock& operator=(const folder_lock&) = delete;

    bool try_Take();
    /// Waits for its turn. False when this program is asked to end first.
    bool wait();

    /// Where a service of this folder listened last, 0 when there was none.
    int read_Port() const;
    /// One that starts for the first time at this very moment tells its port a little later.
    int wait_For_Port() const;
    void write_Port(int port);

private:
    std::filesystem::path portFile;
    int file;
};
