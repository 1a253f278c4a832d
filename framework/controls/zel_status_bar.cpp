/*
 * Registers the status bar class and sets a bar's simple text.
 */
#include "framework/controls/zel_status_bar.h"

namespace {
const ClassRegistration<TZelStatusBar> registration;
}

void SetStatusText(TStatusBar& bar, const QString& text) { bar.SetSimpleText(text); }

#include "moc_zel_status_bar.cpp"
