#pragma once

#include "platform/clip.h"
#include "shell/message.h"

/// An object on the message chain.
class _obj {
public:
    virtual ~_obj() = default;
    /// Hands a message up the chain; true when somebody answered it.
    virtual bool send_Message(message& what) = 0;
    virtual _obj* get_Parent() const = 0;
    /// Starts the object after it has been attached.
    virtual void init() = 0;
    /// One frame tick of work.
    virtual void run() = 0;
};

/// A game object that can be seen. It passes on every message that it does not answer itself.
/// A parent owns its children and outlives them.
class gameObj : public clip, public _obj {
public:
    explicit gameObj(_obj* parent) : myParent(parent) {}

    bool send_Message(message& what) override { return myParent && myParent->send_Message(what); }
    _obj* get_Parent() const override { return myParent; }
    void init() override {}
    void run() override {}

protected:
    _obj* const myParent;
};
