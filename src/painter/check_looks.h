#pragma once

class fault_list;

/// Reports every word in the rows of looks.txt and avatars.txt that draws nothing.
void check_Looks(fault_list& faults);
