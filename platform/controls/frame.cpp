/*
 * Reads the frame's own resource in AfterConstruction, since during the base constructor the
 * derived class doesn't exist yet.
 */
#include "platform/controls/frame.h"

#include <QWidget>

#include "platform/components/form_reader.h"

namespace {
const ClassRegistration<TFrame> registration;
}

TFrame::TFrame(TComponent* owner) : TWinControl(owner, new QWidget) {}

void TFrame::AfterConstruction() {
    FormReader reader;
    ReadState(reader);
}

#include "moc_frame.cpp"
