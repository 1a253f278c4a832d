#pragma once

#include "platform/controls/win_control.h"

class QPrinter;

// Shows a page: its text, tables and links. It runs none of the page's scripts and fetches nothing that the page names.
class TWebBrowser : public TWinControl {
    Q_OBJECT

public:
    explicit TWebBrowser(TComponent* owner = nullptr);

    // "about:blank", a file or a web address; waits for the page. Raises EWebError, and the old page stays.
    void Navigate(const QString& address);

    struct TDocument {
        QString URL;
        QString Title;
        QString Html;  // as it came
        QString Text;
    };
    std::optional<TDocument> Document() const;  // none before the first page

    void PrintPage(bool showsDialog);  // with the dialog of the printer, or on the usual one
    void PageSetup();

protected:
    void ShowPage(const QString& address, const QString& html);
    QSize PreferredSize() const override;

private:
    QPrinter& Printer();

    QString address_;
    QString html_;
    std::shared_ptr<QPrinter> printer_;  // as the user set it up
};
