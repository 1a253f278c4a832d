/*
 * Reads the module's resources first, so OnCreate meets finished components.
 */
#include "platform/components/data_module.h"

#include "platform/components/form_reader.h"

void TDataModule::AfterConstruction() {
    FormReader reader;
    ReadState(reader);
    OnCreate(this);
}

#include "moc_data_module.cpp"
