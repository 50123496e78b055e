#pragma once

class node;

/// A value that runs quickly towards its goal and settles there softly, stepped once a tick by its owner.
class tween {
public:
    tween() = default;
    tween(double from, double to, double seconds);

    double get() const;
    bool is_Done() const { return ticks >= total; }
    void run();

private:
    double start = 0;
    double end = 0;
    int ticks = 0;
    int total = 0;
};

/// How high something stands above its ground that does little hops to be seen.
double get_Hop(int tick);

/// Such hops of one node, stepped once a tick.
class hopping {
public:
    void run(node& what, bool hops);

private:
    double ground = 0;
    int ticks = 0;
};
