#pragma once

#include <QTimer>
#include <QWidget>

class QLineEdit;
class QTabBar;
class SheetGrid;
class TdxSpreadSheet;

// The grid of the active sheet above the tabs of all.
class SpreadSheetWidget : public QWidget {
public:
    SpreadSheetWidget();

    void Attach(TdxSpreadSheet* control);  // none: the control's sheets are about to go
    SheetGrid& Grid() const { return *grid_; }

    // Called for every cell that is written; the window catches up once for all of them.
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
