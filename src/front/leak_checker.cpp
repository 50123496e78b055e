// What the leak checker of the test build asks every program that draws.

extern "C" const char* __lsan_default_options();
extern "C" const char* __lsan_default_suppressions();

const char* __lsan_default_options() {
    return "print_suppressions=0";
}

/// The font library keeps its tables until the program ends.
const char* __lsan_default_suppressions() {
    return "leak:libfontconfig\nleak:libpango\nleak:libglib\n";
}
