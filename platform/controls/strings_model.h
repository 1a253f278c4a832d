#pragma once

#include <QAbstractListModel>
#include <QFontMetrics>

#include "platform/runtime/string_list.h"

// The lines of a control. Changing them changes what the control shows.
class ControlStrings : public TStrings {
public:
    explicit ControlStrings(std::function<void()> changed) : changed_(std::move(changed)) {}

protected:
    void DoChange() override {
        changed_();
        TStrings::DoChange();
    }

private:
    std::function<void()> changed_;
};

// Returns the width of the widest line. In a long list only the first lines are measured, since nobody sees the others
// at once.
int WidthOfLines(const TStrings& lines, const QFontMetrics& metrics);

// Shows the lines of a control in Qt's lists, with boxes to tick if HasBoxes is set.
class StringsModel : public QAbstractListModel {
public:
    // The state of a line, which TStrings stores for it.
    enum State { Unchecked = 0, Checked = 1, Grayed = 2, CheckMask = 3, Disabled = 4 };

    explicit StringsModel(TStrings& strings) : strings_(strings) {}

    bool HasBoxes = false;
    std::function<void(int line)> OnTick;          // called after the user has changed a box
    std::function<QVariant(int line)> Decoration;  // returns a colour or picture that is shown before the text

    void Refresh();  // call this after any change of the lines

    int rowCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : strings_.Count(); }
    QVariant data(const QModelIndex& index, int role) const override;
    bool setData(const QModelIndex& index, const QVariant& value, int role) override;
    Qt::ItemFlags flags(const QModelIndex& index) const override;

private:
    TStrings& strings_;
};
