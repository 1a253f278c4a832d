/*
 * Declares the sample data module, whose handlers write to one log.
 */
#pragma once

#include "platform/components/data_module.h"
#include "platform/components/tests/sample_module.form.h"

class TSampleModule : public TDataModule, public TSampleModuleComponents {
    Q_OBJECT

public:
    using TDataModule::TDataModule;

    void ModuleCreate(TObject* sender);
    void ModuleDestroy(TObject* sender);
    void SicilAfterOpen(TObject* sender);
    void UyariTimer(TObject* sender);

    /* One list serves all instances, including those of derived classes. */
    static QStringList log;
};
