#include "save_service/readers.h"

#include <new>

std::unique_ptr<readers::reader> readers::take() {
    {
        const std::lock_guard hold(lock);
        if (!idle.empty()) {
            auto one = std::move(idle.back());
            idle.pop_back();
            return one;
        }
    }
    return std::make_unique<reader>(file);
}

void readers::give_Back(std::unique_ptr<reader> one) {
    // Without memory its transaction may not have ended, and it would see the same old state for ever.
    if (one->data.is_In_Transaction())
        return;
    const std::lock_guard hold(lock);
    try {
        idle.push_back(std::move(one));
    } catch (const std::bad_alloc&) {
        // The next one who reads opens another.
    }
}
