#pragma once

#include <set>

#include "framework/grids/grid_rules.h"
#include "framework/grids/str_column.h"
#include "platform/controls/menu.h"
#include "platform/controls/string_grid.h"

class TZelEdit;

// The framework's grid of texts. The first row holds the titles; StrColumns defines the look of the columns. Cells are
// addressed by column, then row, both counted from 0.
class TStrGrid : public TStringGrid {
    Q_OBJECT
    Q_PROPERTY(TColor SelectedRowColor READ SelectedRowColor WRITE SetSelectedRowColor)
    Q_PROPERTY(TColor OddRowColor READ OddRowColor WRITE SetOddRowColor)
    Q_PROPERTY(TColor TitleColor READ TitleBrushColor WRITE SetTitleBrushColor)
    Q_PROPERTY(TStrColumns* StrColumns READ StrColumns WRITE SetStrColumns)
    Q_PROPERTY(QString Text READ Text)
    Q_PROPERTY(bool CustomAlignedTitle MEMBER CustomAlignedTitle)
    Q_PROPERTY(bool ExportNonDBAwareStringColumns MEMBER ExportNonDBAwareStringColumns)
    Q_PROPERTY(TChangeCanvas OnChangeCanvas MEMBER OnChangeCanvas)
    Q_PROPERTY(TChangeCanvasRect OnChangeCanvasRect MEMBER OnChangeCanvasRect)

public:
    enum TColorParam { cpEnable, cpDisable, cpCheck };
    using TChangeCanvas = Event<TCanvas&, int /*column*/, int /*row*/>;
    using TChangeCanvasRect = Event<TCanvas&, const QRect&, int, int>;

    explicit TStrGrid(TComponent* owner = nullptr);
    ~TStrGrid() override;

    // --- Cells ---
    // Titles become capital letters where the form wants that.
    void SetZelCells(int ACol, int ARow, const QString& Value);
    QString GetZelCells(int ACol, int ARow) const { return Cells(ACol, ARow); }
    QString Text() const;  // text of the current cell; empty for a title

    // --- Rows ---
    int DataRowStart() const { return FixedRows(); }
    int DataRowCount() const { return RowCount() - FixedRows(); }
    void SetDataRowCount(int count) { SetRowCount(count + FixedRows()); }
    void AddNewLine() { SetRowCount(RowCount() + 1); }
    void ClearAllLines();  // one empty line stays
    void RemoveActiveLine();
    void SelectAndFocusCell(int R, int C);
    // Marks or unmarks a row, or checks whether it is marked. Rows with the same texts are marked together. Row 0 with
    // cpDisable unmarks all rows.
    bool SetRowColor(int RowNumber, TColorParam ColorParam);
    bool HashFromFixedCol = false;  // SetRowColor compares the first column, too
    QString CurrentRowSign() const { return IsRightToLeft() ? u"<<"_s : u">>"_s; }

    // --- Columns ---
    TStrColumns* StrColumns() const { return columns_.get(); }
    void SetStrColumns(TStrColumns* columns) { columns_->Assign(columns); }
    TStrColumn* ColumnAt(int ACol) const;  // null for a column without a definition
    void SetFixedColWidth(const QString& TextWidth);
    void ApplyBestFit();  // widens columns whose title is cut
    void RefreshColumnsZDSValues() { RefreshNumberFormats(*this, *columns_); }
    // Applies a security rule of the form. `column` is an index of StrColumns; a wrong one raises EListError.
    void ApplyColumnRule(int column, bool enabled, bool visible);
    // Whether users may add columns to this grid. Once this was called while Ctrl was held, it stays false.
    bool CustomColumnsEnabled() const;
    void SetCustomColumnsEnabled(bool enabled) { customColumnsEnabled_ = enabled; }

    // --- Search in a column for a text that is typed under its title ---
    TZelEdit* ZelEdit() const { return searchEdit_.get(); }
    TNotifyEvent& OnZelEditExit() const;
    bool ShowZelEdit(int MouseX);  // false when there is no column to search at `MouseX`
    void OnDefaultZelEditExit(TObject* sender);

    // --- Appearance ---
    bool DrawCellEnter() const { return drawCellEnter_; }
    void SetDrawCellEnter(bool enter);
    TColor SelectedRowColor() const { return selectedRowColor_; }
    void SetSelectedRowColor(TColor color);
    TColor OddRowColor() const { return oddRowColor_; }
    void SetOddRowColor(TColor color);
    TColor TitleBrushColor() const { return titleBrushColor_; }
    void SetTitleBrushColor(TColor color);
    TColor TitleFontColor = clBtnText;
    bool CustomAlignedTitle = false;             // titles are aligned as their columns
    bool ExportNonDBAwareStringColumns = false;  // for the tools that export the grid
    void ZelDrawCell(int ALeft, int ATop, int ARight, int ABottom);

    TMenuItem* MenuItem() const { return sendItem_.data(); }  // menu item that sends the grid to other programs
    void DoLoadLanguages();
    void CopyToClipboard() const;
    void ShowSmartGridOfGrid();

    // Raised for every cell that was painted: handlers may draw over it.
    TChangeCanvas OnChangeCanvas;
    TChangeCanvasRect OnChangeCanvasRect;

    std::vector<TComponent*> ChildComponents() const override { return {}; }
    void WndProc(TMessage& message) override;

protected:
    // Called before the grid's own menu becomes its pop-up menu.
    virtual void PreparePopupMenu(TPopupMenu&) {}
    virtual void SendIt(TObject* Sender);

    int MaxColumnWidth() const;
    static bool IsThemed() { return AreGridsThemed(); }
    void Loaded() override;
    void Enter() override;
    void Exit() override;
    bool HandleWidgetEvent(QEvent& event) override;
    void DrawCell(TCanvas& canvas, int col, int row, const QRect& place, TGridStates state) override;
    bool SelectCell(int col, int row) override;
    void ColWidthsChanged() override;
    void KeyDown(quint16& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void MouseMove(TShiftState shift, int x, int y) override;

private:
    void BuildSendMenu();
    void ChartCizdir(TObject* Sender);
    void SendItDevx(TObject* Sender);
    QString RowKey(int row) const;
    QString HintAt(int col, int row) const;
    void ScrollToColumnOfControl(const TControl* focused);
    struct PaintedCell {
        const TStrColumn* column;
        int col, row;
        QRect place;
        TGridStates state;
        bool isMarked;
    };
    void PaintClassicBackground(TCanvas& canvas, const PaintedCell& cell) const;
    void PaintThemedBackground(TCanvas& canvas, const PaintedCell& cell) const;
    void ChooseFont(TFont& font, const PaintedCell& cell) const;
    void PaintText(TCanvas& canvas, const PaintedCell& cell, const QString& text) const;
    void AdjustColumnWidth(const TCanvas& canvas, const TStrColumn* column, int col, const QString& text);

    std::unique_ptr<TStrColumns> columns_;
    std::unique_ptr<TZelEdit> searchEdit_;
    std::unique_ptr<TPopupMenu> ownMenu_;
    QPointer<TMenuItem> sendItem_;
    std::set<QString> markedRows_;
    TColor selectedRowColor_ = clRed;
    TColor oddRowColor_;
    TColor titleBrushColor_ = clBtnFace;
    bool drawCellEnter_ = true;
    bool autoHint_ = true;
    mutable bool customColumnsEnabled_ = true;
    int triedCol_ = -1;  // the column that the last move tried to select
};
