#pragma once

#include "platform/web/web_browser.h"

class QIODevice;

// The browser of the suite's forms, which also shows pages that the program has made. A page is there when the call
// that asked for it returns.
class TZelWebBrowser : public TWebBrowser {
    Q_OBJECT

public:
    explicit TZelWebBrowser(TComponent* owner = nullptr) : TWebBrowser(owner) {}

    enum TZelWebBrowserSaveStyle { wbsAll, wbsBodyHTML, wbsBodyText };

    void NavigateToURL(const QString& url) { Navigate(url); }
    bool NavigateToLocalFile(const QString& FileName);  // false when there is none
    void NavigateToResource(const QString& name);       // a file that is built into the program
    void LoadFromString(const QString& html);
    void LoadFromStream(QIODevice& stream);  // UTF-8, as the next
    void LoadFromFile(const QString& FileName);
    void WriteDoc(const QString& ADoc) { LoadFromString(ADoc); }

    // Nothing before the first page. A whole page is written as UTF-8, its body as 16-bit characters.
    QString SaveToString(TZelWebBrowserSaveStyle style) const;
    void SaveToStream(QIODevice& stream, TZelWebBrowserSaveStyle style) const;
    void SaveToFile(const QString& FileName, TZelWebBrowserSaveStyle style) const;

    void Print();
    void PrintWODlg(bool PromptUser) { PrintPage(PromptUser); }

    static QString URLEncode(const QString& S);
};
