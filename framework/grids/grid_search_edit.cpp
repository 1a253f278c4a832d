#include "framework/grids/grid_search_edit.h"

#include <QRect>

#include "platform/controls/key_filter.h"
#include "platform/controls/look.h"

namespace {

class SearchEdit : public TZelEdit {
public:
    explicit SearchEdit(TWinControl& grid) : grid_(grid) {
        TabStop = false;
        SetVisible(false);
        SetParent(&grid);
    }

protected:
    bool WantsKey(quint16 key) const override { return key == Key::Return || key == Key::Escape; }

private:
    TWinControl& grid_;
    // Handles Escape before the form, which would close.
    KeyFilter keys_{*this, [this](quint16 key, TShiftState) {
                        if (!WantsKey(key)) return false;
                        if (key == Key::Escape) Clear();
                        grid_.SetFocus();
                        return true;
                    }};
};

}  // namespace

std::unique_ptr<TZelEdit> MakeGridSearchEdit(TWinControl& grid) { return std::make_unique<SearchEdit>(grid); }

void OpenGridSearchEdit(TZelEdit& edit, const QRect& place) {
    edit.SetBounds(place.left(), place.top(), place.width(), std::max(place.height(), Look::FieldHeight));
    edit.Clear();
    edit.SetVisible(true);
    edit.BringToFront();
    edit.SetFocus();
}

void CloseGridSearchEdit(TZelEdit& edit) {
    edit.Parent()->SetFocus();
    edit.SetVisible(false);
}
