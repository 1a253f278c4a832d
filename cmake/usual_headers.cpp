// Nothing of its own: it stands for the headers that CMake compiles ahead.
