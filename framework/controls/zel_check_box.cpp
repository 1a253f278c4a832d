/*
 * Registers the plain and the database check box by constructing two static objects.
 */
#include "framework/controls/zel_check_box.h"

namespace {
const ClassRegistration<TZelCheckBox> checkBox;
const ClassRegistration<TZelDbCheckBox> dbCheckBox;
}  // namespace

#include "moc_zel_check_box.cpp"
