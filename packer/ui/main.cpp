/*
 * Hands the command line to PackUI and turns success into exit code 0.
 */
#include "packer/ui/Packer.h"
#include <iostream>

int main(int count, char **arguments)
{
    return PackUI(arguments[1], arguments[2], arguments[3], std::cerr, {arguments + 4, arguments + count}) ? 0 : 1;
}
