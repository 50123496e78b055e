/*
 * Which process keeps a folder is settled by an flock on service.lock, and service.port beside it
 * tells the others its port. The two are written apart, so the lock can be held while the port is
 * still missing.
 */
#include "save_service/folder_lock.h"

#include "save_service/end_signals.h"

#include <chrono>
#include <fstream>
#include <stdexcept>
#include <thread>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

folder_lock::folder_lock(const std::filesystem::path& folder)
    : portFile(folder / "service.port"),
      file(open((folder / "service.lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600)) {
    if (file < 0)
        throw std::runtime_error("the folder " + folder.string() + " cannot be written");
}

folder_lock::~folder_lock() {
    // The lock belongs to this descriptor, so closing it lets the next service in.
    close(file);
}

bool folder_lock::try_Take() {
    return flock(file, LOCK_EX | LOCK_NB) == 0;
}

bool folder_lock::wait() {
    const sigset_t ends = get_End_Signals();
    constexpr timespec moment{0, 200'000'000};
    while (!try_Take()) {
        if (sigtimedwait(&ends, nullptr, &moment) > 0)
            return false;
    }
    return true;
}

int folder_lock::read_Port() const {
    int port = 0;
    std::ifstream(portFile) >> port;
    return port;
}

int folder_lock::wait_For_Port() const {
    int port = read_Port();
    // At most 100 sleeps of 50 ms, about five seconds; after that 0 is returned.
    for (int tries = 0; port == 0 && tries < 100; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        port = read_Port();
    }
    return port;
}

void folder_lock::write_Port(int port) {
    std::ofstream(portFile) << port << std::flush;
}
