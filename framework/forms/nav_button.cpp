#include "framework/forms/nav_button.h"

#include "moc_nav_button.cpp"
