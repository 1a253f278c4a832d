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

    // The book that made it, for those who find only the control on the form.
    TWinControl* InterfacedControl() const { return interfacedControl_; }
    void SetInterfacedControl(TWinControl* book) { interfacedControl_ = book; }

private:
    QPointer<TWinControl> interfacedControl_;
};

// That of the classic book: scripts that find it get other members.
class TF1Book_5 : public TZelvarSpreadSheet {
    Q_OBJECT

public:
    using TZelvarSpreadSheet::TZelvarSpreadSheet;
};

// Nothing leaves a report, or is cleared in it, without the edit right of its form.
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

// Gives the spreadsheet's own texts in the session's language, for the whole program.
void LocalizeSpreadSheetTexts();
