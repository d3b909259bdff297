#include "engine/app/program.h"

int main(int count, char** arguments) { return Program::Main(count, arguments); }
