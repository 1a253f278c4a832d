#pragma once

#include <QAbstractListModel>
#include <QFontMetrics>

#include "platform/runtime/string_list.h"

// The lines of a control: whoever changes them changes what it shows.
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

// How wide the widest line is. Of long lists only the first lines count, as nobody sees the others at once.
int WidthOfLines(const TStrings& lines, const QFontMetrics& metrics);

// Shows such lines in lists of the toolkit, with a box to tick when they are asked to have one.
class StringsModel : public QAbstractListModel {
public:
    // What a line keeps as its state.
    enum State { Unchecked = 0, Checked = 1, Grayed = 2, CheckMask = 3, Disabled = 4 };

    explicit StringsModel(TStrings& strings) : strings_(strings) {}

    bool HasBoxes = false;
    std::function<void(int line)> OnTick;          // after the user changed a box
    std::function<QVariant(int line)> Decoration;  // a colour or picture before the text

    void Refresh();  // after any change of the lines

    int rowCount(const QModelIndex& parent = {}) const override { return parent.isValid() ? 0 : strings_.Count(); }
    QVariant data(const QModelIndex& index, int role) const override;
    bool setData(const QModelIndex& index, const QVariant& value, int role) override;
    Qt::ItemFlags flags(const QModelIndex& index) const override;

private:
    TStrings& strings_;
};
