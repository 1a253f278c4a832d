#include "framework/controls/zel_web_browser.h"

namespace {
const ClassRegistration<TZelWebBrowser> registration;
}

void TZelWebBrowser::LoadFromString(const QString& html) { ShowPage(u"about:blank"_s, html); }

#include "moc_zel_web_browser.cpp"
