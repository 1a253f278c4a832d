/*
 * Keeps the properties of a grid column and passes changes on to the grid. The setters of the base
 * class store a value and then call a hook such as TitleChanged or WidthChanged, with which the
 * derived class updates its own kind of grid. Changes of colour and font are reported to the
 * collection through Changed, and TStrColumns answers an update by repainting the grid. Number
 * formats come from the session through RefreshNumberFormats, and NumberText uses them.
 */
#include "framework/grids/str_column.h"

#include <QFont>

#include "framework/controls/control_text.h"
#include "framework/controls/typed_number.h"
#include "framework/foundation/amounts.h"
#include "framework/foundation/number_formats.h"
#include "framework/foundation/thread_session.h"
#include "framework/grids/str_grid.h"
#include "platform/controls/font.h"
#include "platform/runtime/number_text.h"

// The callback reports changes made directly to the font object, which SetFont also relies on: it
// copies into this font and does not take over the one it is given.
TCustomStrColumn::TCustomStrColumn()
    : font_(std::make_unique<TFont>(QFont(), clWindowText, [this](const TFont&) { Changed(); })) {}
TCustomStrColumn::~TCustomStrColumn() = default;

void TCustomStrColumn::SetAlignment(TControl::TAlignment alignment) {
    if (std::exchange(alignment_, alignment) == alignment) return;
    AlignmentChanged();
    Changed();
}

void TCustomStrColumn::SetColor(TColor color) {
    color_ = color;
    Changed();
}

void TCustomStrColumn::SetFont(TFont* font) { font_->Assign(font); }

void TCustomStrColumn::SetTitle(const QString& title) {
    // title_ holds the resolved text, so a title such as "#1234" is not equal to it and is
    // resolved anew each time it is set.
    if (title == title_) return;
    title_ = ResolveTextIdCaption(title, true);
    TitleChanged();
}

void TCustomStrColumn::SetWidth(int width) {
    // A hidden column keeps -1 whatever width is asked for, so a width set meanwhile is not
    // remembered.
    if (!visible_) width = -1;
    if (width == width_) return;
    width_ = width;
    WidthChanged();
}

void TCustomStrColumn::SetColVisible(bool visible) {
    // Must be stored before SetWidth is called, which reads it. A column 80 wide goes to -1 when
    // hidden and gets the default width, not 80, when shown again.
    visible_ = visible;
    if (!visible)
        SetWidth(-1);
    else if (width_ == -1)
        SetWidth(DefaultWidth());
}

QString TCustomStrColumn::NumberText(double value) const {
    constexpr int withoutTrailingZeros = 1;
    // The kind of number takes precedence over EditMask, which counts for zdstNone alone.
    if (ZDSType != zdstNone)
        return FormatFloatText(value, DecimalsWorthShowing(value, ZDSVal[ZDSType]),
                               ZDSOndalikTipi == withoutTrailingZeros);
    return EditMask.isEmpty() ? FormatFloatText(value, -1) : FormatFloat(EditMask, value);
}

void TCustomStrColumn::Assign(TPersistent* source) {
    const auto* other = qobject_cast<TCustomStrColumn*>(source);
    if (!other) return TCollectionItem::Assign(source);
    // Holds back the collection's updates until EndUpdate, so that the many setters below don't
    // each cause one.
    if (Collection()) Collection()->BeginUpdate();
    SetTitle(other->title_);
    SetWidth(other->width_);
    EditMask = other->EditMask;
    SetAlignment(other->alignment_);
    SetFont(other->Font());
    SetColor(other->color_);
    ColMaxWidth = other->ColMaxWidth;
    ZDSType = other->ZDSType;
    ZDSOndalikTipi = other->ZDSOndalikTipi;
    SetColVisible(other->visible_);
    DrawGradient = other->DrawGradient;
    DrawOddColor = other->DrawOddColor;
    if (Collection()) Collection()->EndUpdate();
}

void RefreshNumberFormats(TControl& grid, const TCollection& columns) {
    if (!ThreadSession) return;
    const int decimalKind = GetControlZDSDecimalKind(&grid);
    const auto decimals = GetControlZDSValues(&grid);
    for (int i = 0; i < columns.Count(); ++i) {
        auto& column = static_cast<TCustomStrColumn&>(*columns.Item(i));
        column.ZDSOndalikTipi = decimalKind;
        // Columns without a kind are passed over, so one that gets its ZDSType later needs another
        // refresh before its decimals are right.
        if (column.ZDSType != zdstNone && decimals) column.ZDSVal = *decimals;
    }
}

const TCustomStrColumn* ColumnOfControl(const TCollection& columns, const TControl* control) {
    for (int i = 0; control && i < columns.Count(); ++i)
        if (const auto* column = static_cast<TCustomStrColumn*>(columns.Item(i)); column->FocusControl == control)
            return column;
    return nullptr;
}

TStrGrid* TStrColumn::Grid() const { return static_cast<TStrColumns*>(Collection())->XstrGrid(); }

int TStrColumn::GridColumnIndex() const {
    const TStrGrid* const grid = Collection() ? Grid() : nullptr;
    if (!grid) return -1;
    // With one fixed column, definition 0 belongs to grid column 1. If the grid has 3 columns,
    // definition 2 would be column 3 and yields -1, so its title and width stay in the definition
    // for now.
    const int column = Index() + grid->FixedCols();
    return column < grid->ColCount() ? column : -1;
}

void TStrColumn::AfterAdded() {
    // Written to the field directly, as this name needs no resolving; the first definition is
    // called Column0.
    title_ = u"Column%1"_s.arg(Index());
    width_ = DefaultWidth();
    TitleChanged();
}

int TStrColumn::DefaultWidth() const { return Collection() && Grid() ? Grid()->DefaultColWidth() : 0; }

void TStrColumn::TitleChanged() {
    if (const int column = GridColumnIndex(); column >= 0) Grid()->SetZelCells(column, 0, title_);
}

void TStrColumn::WidthChanged() {
    if (const int column = GridColumnIndex(); column >= 0) Grid()->SetColWidths(column, width_);
}

TStrGrid* TStrColumns::XstrGrid() const { return static_cast<TStrGrid*>(Owner()); }

void TStrColumns::Update(TCollectionItem*) {
    if (XstrGrid()) XstrGrid()->Invalidate();
}

#include "moc_str_column.cpp"
