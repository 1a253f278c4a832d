#pragma once

#include "platform/web/web_browser.h"

class QIODevice;

// The browser of the suite's forms. It also shows pages that the program has made. When a call to show a page returns,
// the page has been loaded.
class TZelWebBrowser : public TWebBrowser {
    Q_OBJECT

public:
    explicit TZelWebBrowser(TComponent* owner = nullptr) : TWebBrowser(owner) {}

    enum TZelWebBrowserSaveStyle { wbsAll, wbsBodyHTML, wbsBodyText };

    void NavigateToURL(const QString& url) { Navigate(url); }
    bool NavigateToLocalFile(const QString& FileName);  // false if the file does not exist
    void NavigateToResource(const QString& name);       // a file that is built into the program
    void LoadFromString(const QString& html);
    void LoadFromStream(QIODevice& stream);  // reads UTF-8, as LoadFromFile does
    void LoadFromFile(const QString& FileName);
    void WriteDoc(const QString& ADoc) { LoadFromString(ADoc); }

    // Before the first page these save an empty text. A whole page is written as UTF-8, its body as UTF-16.
    QString SaveToString(TZelWebBrowserSaveStyle style) const;
    void SaveToStream(QIODevice& stream, TZelWebBrowserSaveStyle style) const;
    void SaveToFile(const QString& FileName, TZelWebBrowserSaveStyle style) const;

    void Print();
    void PrintWODlg(bool PromptUser) { PrintPage(PromptUser); }

    static QString URLEncode(const QString& S);
};
