#pragma once

#include "platform/controls/win_control.h"

class QPrinter;

// Shows the text, tables and links of a web page. It runs none of the page's scripts and loads none of the files that
// the page refers to.
class TWebBrowser : public TWinControl {
    Q_OBJECT

public:
    explicit TWebBrowser(TComponent* owner = nullptr);

    // Opens "about:blank", a file or a web address, and waits for the page. If that fails, it raises EWebError and
    // keeps the old page.
    void Navigate(const QString& address);

    struct TDocument {
        QString URL;
        QString Title;
        QString Html;  // as received
        QString Text;
    };
    std::optional<TDocument> Document() const;  // none before the first page

    void PrintPage(bool showsDialog);  // without the dialog, it uses the last chosen or the default printer
    void PageSetup();

protected:
    void ShowPage(const QString& address, const QString& html);
    QSize PreferredSize() const override;

private:
    QPrinter& Printer();

    QString address_;
    QString html_;
    std::shared_ptr<QPrinter> printer_;  // with the user's settings
};
