#include "platform/data/field_type.h"

#include "moc_field_type.cpp"
