#pragma once

#include "framework/controls/control_text.h"
#include "framework/grids/str_grid.h"
#include "platform/controls/key_filter.h"

// The control in which a column is edited.
class TZCGCtrl : public TCollectionItem {
    Q_OBJECT
    Q_PROPERTY(TWinControl* Ctrl READ Ctrl WRITE SetCtrl)

public:
    TWinControl* Ctrl() const { return static_cast<TWinControl*>(control_.data()); }
    void SetCtrl(TWinControl* control);
    void Assign(TPersistent* source) override;

private:
    QPointer<TObject> control_;
};

// The first control is for the first column that is not fixed.
class TZCGCtrls : public TCollectionOf<TZCGCtrl> {
    Q_OBJECT

public:
    explicit TZCGCtrls(TPersistent* owner = nullptr) : TCollectionOf(owner) {}

    TZCGCtrl* GetZCGCtrl(int Index) const { return Item(Index); }
    void SetZCGCtrl(int Index, TZCGCtrl* Value) { Item(Index)->Assign(Value); }
};

// A table whose cells are edited in controls of the form. The column's control is laid over the current cell; Tab or
// Enter moves on to the next cell that can be edited. The controls have the same parent as the grid.
class TZelCompGrid : public TStrGrid, public ILookUpSetValue {
    Q_OBJECT
    Q_PROPERTY(TZCGCtrls* ColumnControls READ ColumnControls WRITE SetColumnControls)
    Q_PROPERTY(TZCGetDataVal OnGetDataValue MEMBER OnGetDataValue)
    Q_PROPERTY(TZCSetDataVal OnSetDataValue MEMBER OnSetDataValue)
    Q_PROPERTY(TZCCheckDataVal OnCheckDataValue MEMBER OnCheckDataValue)
    Q_PROPERTY(TZCFindControl OnFindControl MEMBER OnFindControl)

public:
    using TZCGetDataVal = Event<TObject*, int /*column*/, int /*row*/, const QString&>;
    using TZCSetDataVal = Event<TObject*, int, int, QString&>;
    using TZCCheckDataVal = Event<TObject*, int, int, bool&>;
    using TZCFindControl = Event<TObject*, int, TWinControl*&>;

    explicit TZelCompGrid(TComponent* owner = nullptr);
    ~TZelCompGrid() override;

    TZCGCtrls* ColumnControls() const { return controls_.get(); }
    void SetColumnControls(TZCGCtrls* controls) { controls_->Assign(controls); }

    void MakeCellReadyToUse(int ACol, int ARow);  // opens the cell's editor without moving the current cell
    void ClearActiveControl();                    // closes the editor and keeps its value
    // Writes the text into the editor of the current cell, which stays open.
    void SetValue(const QString& text) override;
    // Writes the text into the current cell through its editor, then moves to the next cell. False in a column without
    // an editor.
    bool SetText(const QString& text);

    TZCGetDataVal OnGetDataValue;      // fills the editor; without a handler it gets the cell's text
    TZCSetDataVal OnSetDataValue;      // supplies the cell's new text; without a handler it is the editor's
    TZCCheckDataVal OnCheckDataValue;  // may refuse to open the cell
    TZCFindControl OnFindControl;      // chooses the editor; if it sets none, ColumnControls does

protected:
    void Loaded() override;
    void Exit() override;
    bool SelectCell(int col, int row) override;
    void ColWidthsChanged() override;
    void TopLeftChanged() override;
    void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
    void KeyDown(quint16& key, TShiftState shift) override;
    void KeyPress(QChar& key) override;
    void DblClick() override;

private:
    TWinControl* FindCellControl(int col);
    void ShowCellEditor(TWinControl* control, int col, int row, const QString* text = nullptr);
    void PlaceCellEditor();
    void CloseCellEditor(bool discard);
    TWinControl* ReleaseEditor();
    bool EditorKeyDown(quint16 key);
    void EditorExit(TObject* editor);
    void GoToNextCell(int col, int row);

    std::unique_ptr<TZCGCtrls> controls_;
    QPointer<TObject> editor_;  // the control that lies over a cell
    TNotifyEvent editorsExit_;  // the OnExit handler that the form gave the editor
    std::unique_ptr<KeyFilter> editorsKeys_;
    int editedCol_ = -1;
    int editedRow_ = -1;
    bool opening_ = false;
    bool pressedFixedCell_ = false;
};
