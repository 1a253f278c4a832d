#pragma once

#include <QPointer>

#include "platform/workbook/spread_sheet.h"
#include "platform/workbook/table_view_controller.h"

// The spreadsheet of a report book.
class TZelvarSpreadSheet : public TdxSpreadSheet {
    Q_OBJECT
    Q_PROPERTY(TWinControl* InterfacedControl READ InterfacedControl WRITE SetInterfacedControl)

public:
    explicit TZelvarSpreadSheet(TComponent* owner = nullptr);

    // The report book that created this control, for callers that find only the control on the form.
    TWinControl* InterfacedControl() const { return interfacedControl_; }
    void SetInterfacedControl(TWinControl* book) { interfacedControl_ = book; }

private:
    QPointer<TWinControl> interfacedControl_;
};

// The control of the classic book. Scripts recognise it by its class, and get other members for it than for the other
// book's control.
class TF1Book_5 : public TZelvarSpreadSheet {
    Q_OBJECT

public:
    using TZelvarSpreadSheet::TZelvarSpreadSheet;
};

// A sheet of a report. Without the edit right of the report's form, the user can't copy, cut or clear its cells.
class TZelvarSpreadSheetTableView : public TdxSpreadSheetTableView {
    Q_OBJECT

public:
    using TdxSpreadSheetTableView::TdxSpreadSheetTableView;

    bool CanClearCells() const override { return HasEditRight(); }
    bool CanCopyToClipboard() const override { return HasEditRight(); }
    bool CanCutToClipboard() const override { return HasEditRight(); }
    void CopyToClipboard() override;

protected:
    std::unique_ptr<TdxSpreadSheetTableViewController> CreateController() override;

private:
    bool HasEditRight() const;
};

class TZelvarSheetTableViewController : public TdxSpreadSheetTableViewController {
public:
    using TdxSpreadSheetTableViewController::TdxSpreadSheetTableViewController;
};

// Translates the texts of the spreadsheet control into the language of the session, for the whole program.
void LocalizeSpreadSheetTexts();
