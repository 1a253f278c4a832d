#pragma once

#include "platform/web/web_browser.h"

// The browser of the suite's forms, which also shows pages that the program has made.
class TZelWebBrowser : public TWebBrowser {
    Q_OBJECT

public:
    explicit TZelWebBrowser(TComponent* owner = nullptr) : TWebBrowser(owner) {}

    void LoadFromString(const QString& html);
};
