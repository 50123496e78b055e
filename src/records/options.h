#pragma once

/// Keeps the volumes and the battle texts as they are now for the next start.
void save_Options();
