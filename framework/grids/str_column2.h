#pragma once

#include "framework/grids/str_column.h"

class TcxGridColumn;
class TStrGrid2;

// The definition of a column of TStrGrid2.
class TStrColumn2 : public TCustomStrColumn {
    Q_OBJECT
    Q_PROPERTY(TCxCustomColType CustomColType MEMBER CustomColType)
    Q_PROPERTY(int Level MEMBER Level)

public:
    enum TCxCustomColType { ctText, ctCheckBox, ctButton };
    Q_ENUM(TCxCustomColType)

    TCxCustomColType CustomColType = ctText;
    int Level = 0;       // 0 in the main view, 1 in the detail view
    int OrderIndex = 0;  // index of its column in the view
    // The column that shows this definition, wherever the user has moved it; null while there is none.
    TcxGridColumn* ViewColumn() const;

protected:
    void AfterAdded() override;
    int DefaultWidth() const override;
    void TitleChanged() override;
    void WidthChanged() override;
    void AlignmentChanged() override;

private:
    TStrGrid2* Grid() const;

    bool hidesColumn_ = false;  // its width hides the column; otherwise the user decides
};

class TStrColumns2 : public TCollectionOf<TStrColumn2> {
    Q_OBJECT

public:
    explicit TStrColumns2(TPersistent* owner = nullptr) : TCollectionOf(owner) {}

    TStrGrid2* XstrGrid() const;
    TStrColumn2* GetStrColumn(int index) const { return Item(index); }
    void SetStrColumn(int index, TStrColumn2* value) { Item(index)->Assign(value); }
    int IndexOf(QStringView dataField) const;  // -1 for none
    TStrColumn2* GetItemByOrderindex(int index) const;
    // Index of the view's column that has the title of this field; -1 for none.
    int OrderIndexOf(QStringView dataField) const;

protected:
    void Update(TCollectionItem* item) override;
};
