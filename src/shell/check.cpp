#include "shell/check.h"

#include "items/finder_items.h"

fault_list check_All() {
    fault_list faults;
    check_Items(faults);
    return faults;
}
