/*
 * Registers the frame class, which adds no behaviour to TFrame.
 */
#include "framework/controls/zfd_shape.h"

namespace {
const ClassRegistration<TZFDShape> registration;
}

#include "moc_zfd_shape.cpp"
