/*
 * Presents a TStrings to Qt's views, one row per line. The tick and the disabled flag of a line
 * share the one integer that TStrings stores for it, and the model unpacks them on each request,
 * keeping no copy.
 */
#include "platform/controls/strings_model.h"

int WidthOfLines(const TStrings& lines, const QFontMetrics& metrics) {
    constexpr int counted = 100;
    int width = 0;
    for (int i = 0; i < std::min(lines.Count(), counted); ++i)
        width = std::max(width, metrics.horizontalAdvance(lines[i]));
    return width;
}

// A reset makes the views read all rows anew and invalidates the indexes they held.
void StringsModel::Refresh() {
    beginResetModel();
    endResetModel();
}

QVariant StringsModel::data(const QModelIndex& index, int role) const {
    if (index.row() >= strings_.Count()) return {};
    if (role == Qt::DisplayRole || role == Qt::EditRole) return strings_[index.row()];
    if (role == Qt::DecorationRole && Decoration) return Decoration(index.row());
    if (role != Qt::CheckStateRole || !HasBoxes) return {};
    const int state = strings_.StateAt(index.row()) & CheckMask;
    return state == Checked ? Qt::Checked : state == Grayed ? Qt::PartiallyChecked : Qt::Unchecked;
}

bool StringsModel::setData(const QModelIndex& index, const QVariant& value, int role) {
    if (role != Qt::CheckStateRole) return false;
    // Keeps the bits above CheckMask, so ticking doesn't lose Disabled: a state of 6 (Disabled and
    // Grayed) becomes 4 | 1 = 5.
    const int others = strings_.StateAt(index.row()) & ~CheckMask;
    strings_.SetStateAt(index.row(), others | (value.toInt() == Qt::Checked ? Checked : Unchecked));
    if (OnTick) OnTick(index.row());
    return true;
}

Qt::ItemFlags StringsModel::flags(const QModelIndex& index) const {
    if (index.row() < strings_.Count() && strings_.StateAt(index.row()) & Disabled) return Qt::NoItemFlags;
    return Qt::ItemIsEnabled | Qt::ItemIsSelectable | (HasBoxes ? Qt::ItemIsUserCheckable : Qt::NoItemFlags);
}
