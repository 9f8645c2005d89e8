/*
 * Runs PackUI on three folders; the exit code is 0 on success.
 */
#include "packer/ui/Packer.h"
#include <iostream>

int main(int, char **arguments) { return PackUI(arguments[1], arguments[2], arguments[3], std::cerr) ? 0 : 1; }
