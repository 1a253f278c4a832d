#pragma once

#include <QPointer>

#include "framework/foundation/session_types.h"
#include "platform/components/collection.h"
#include "platform/controls/control.h"

class TStrGrid;
struct TGridColumnExt;

// The definition of a column in a form: what the columns of TStrGrid and TStrGrid2 have in common.
class TCustomStrColumn : public TCollectionItem {
    Q_OBJECT
    Q_PROPERTY(TControl::TAlignment Alignment READ Alignment WRITE SetAlignment)
    Q_PROPERTY(TColor Color READ Color WRITE SetColor)
    Q_PROPERTY(TFont* Font READ Font WRITE SetFont)
    Q_PROPERTY(bool ColMaxWidth MEMBER ColMaxWidth)
    Q_PROPERTY(QString DataField MEMBER DataField)
    Q_PROPERTY(QString EditMask MEMBER EditMask)
    Q_PROPERTY(QString Title READ Title WRITE SetTitle)
    Q_PROPERTY(TZDSType ZDSType MEMBER ZDSType)
    Q_PROPERTY(bool ColVisible READ ColVisible WRITE SetColVisible)
    Q_PROPERTY(int Width READ Width WRITE SetWidth)
    Q_PROPERTY(bool ColEnabled MEMBER ColEnabled)
    Q_PROPERTY(bool YesNo MEMBER YesNo)
    Q_PROPERTY(bool DrawGradient MEMBER DrawGradient)
    Q_PROPERTY(bool DrawOddColor MEMBER DrawOddColor)

public:
    ~TCustomStrColumn() override;

    TControl::TAlignment Alignment() const { return alignment_; }
    void SetAlignment(TControl::TAlignment alignment);
    TColor Color() const { return color_; }
    void SetColor(TColor color);
    TFont* Font() const { return font_.get(); }
    void SetFont(TFont* font);
    const QString& Title() const { return title_; }
    void SetTitle(const QString& title);  // "#1234" stands for text number 1234
    int Width() const { return width_; }
    void SetWidth(int width);  // stores -1 while the column is hidden
    bool ColVisible() const { return visible_; }
    void SetColVisible(bool visible);
    bool ColMaxWidth = false;  // the column grows with its texts
    bool ColEnabled = true;    // the cells can be selected
    bool YesNo = false;        // the field holds E or H and is shown as Evet or Hayır
    bool DrawGradient = false;
    bool DrawOddColor = true;
    QString DataField;
    QString EditMask;             // format of numbers without a ZDSType
    TZDSType ZDSType = zdstNone;  // kind of number, which sets its decimals

    // Set by RefreshNumberFormats for the program of the grid's form.
    int ZDSOndalikTipi = 0;
    TZDSVal ZDSVal{};
    QString NumberText(double value) const;

    int Tag = 0;
    QPointer<TObject> FocusControl;  // a control of the form that shows the same value
    const TGridColumnExt* ExtendedObject = nullptr;
    bool Extended() const { return ExtendedObject; }  // whether a user has added the column

    void Assign(TPersistent* source) override;

protected:
    TCustomStrColumn();

    virtual int DefaultWidth() const = 0;  // that of the grid's columns
    virtual void TitleChanged() = 0;
    virtual void WidthChanged() = 0;
    virtual void AlignmentChanged() {}

    QString title_;
    int width_ = 0;

private:
    std::unique_ptr<TFont> font_;
    TColor color_ = clWindow;
    TControl::TAlignment alignment_ = TControl::taLeftJustify;
    bool visible_ = true;
};

// Gives the columns the decimals that the user has for the program of the grid's form.
void RefreshNumberFormats(TControl& grid, const TCollection& columns);

// The column whose FocusControl is `control`; null for none.
const TCustomStrColumn* ColumnOfControl(const TCollection& columns, const TControl* control);

// The definition of a column of TStrGrid. The first definition describes the first column that is not fixed.
class TStrColumn : public TCustomStrColumn {
    Q_OBJECT

protected:
    void AfterAdded() override;
    int DefaultWidth() const override;
    void TitleChanged() override;
    void WidthChanged() override;

private:
    friend class TStrGrid;

    TStrGrid* Grid() const;
    int GridColumnIndex() const;  // -1 while the grid has no such column
};

class TStrColumns : public TCollectionOf<TStrColumn> {
    Q_OBJECT

public:
    explicit TStrColumns(TPersistent* owner = nullptr) : TCollectionOf(owner) {}

    TStrGrid* XstrGrid() const;
    TStrColumn* GetStrColumn(int index) const { return Item(index); }
    void SetStrColumn(int index, TStrColumn* value) { Item(index)->Assign(value); }

protected:
    void Update(TCollectionItem* item) override;
};
