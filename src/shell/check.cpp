#include "shell/check.h"

fault_list check_All() {
    fault_list faults;
    return faults;
}
