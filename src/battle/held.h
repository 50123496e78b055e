#pragma once

#include <memory>

class critter;
class effects;

/// Holds what somebody wears for somebody else's sake, such as the mark of a rock that follows it, and takes it off
/// when it ends.
class held {
public:
    held() = default;
    /// Puts it on.
    held(critter& who, std::unique_ptr<effects> what);
    held(held&&) = default;
    held& operator=(held&& other) noexcept {
        end();
        worn = std::move(other.worn);
        return *this;
    }
    ~held() { end(); }

    void end();
    /// False when something else has taken it off.
    bool is_On() const { return worn && *worn; }

private:
    std::shared_ptr<effects*> worn;
};
