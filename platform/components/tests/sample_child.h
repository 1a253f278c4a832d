/*
 * Declares a sample frame and a module derived from TSampleModule, each with its handlers.
 */
#pragma once

#include "platform/components/tests/sample_child.form.h"
#include "platform/components/tests/sample_frame.form.h"
#include "platform/components/tests/sample_module.h"

// A frame that several forms can contain.
class TSampleFrame : public TDataModule, public TSampleFrameComponents {
    Q_OBJECT

public:
    using TDataModule::TDataModule;
    void ListeAfterOpen(TObject* sender);
};

// The class derived from QObject must stay the first base, because moc relies on that order.
class TSampleChild : public TSampleModule, public TSampleChildComponents {
    Q_OBJECT

public:
    using TSampleModule::TSampleModule;
    void ChildDestroy(TObject* sender);
    void SicilAyAfterOpen(TObject* sender);
};
