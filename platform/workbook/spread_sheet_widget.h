#pragma once

#include <QTimer>
#include <QWidget>

class QLineEdit;
class QTabBar;
class SheetGrid;
class TdxSpreadSheet;

// Shows the grid of the active sheet, and below it a tab for each sheet.
class SpreadSheetWidget : public QWidget {
public:
    SpreadSheetWidget();

    void Attach(TdxSpreadSheet* control);  // null before the control's sheets are destroyed
    SheetGrid& Grid() const { return *grid_; }

    // Called for every cell that is written. The window is updated once for all of them.
    void NoteChange();
    void CatchUp();

protected:
    void changeEvent(QEvent* event) override;
    void showEvent(QShowEvent* event) override;
    bool eventFilter(QObject* watched, QEvent* event) override;

private:
    void ShowTabs();
    void BeginRename(int sheet);
    void EndRename(bool keep);

    TdxSpreadSheet* control_ = nullptr;
    SheetGrid* grid_;
    QTabBar* tabs_;
    QLineEdit* nameEdit_;
    QTimer catchUpTimer_;
    bool isOutdated_ = false;
    int renamedSheet_ = -1;  // the sheet whose name is being typed
};
