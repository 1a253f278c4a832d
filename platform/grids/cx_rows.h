#pragma once

#include <set>
#include <vector>

#include "platform/runtime/text.h"

class TcxGridTableView;

// What a view shows of its records: those that the filter leaves, sorted, and in groups that can be closed.
class CxRows {
public:
    struct Group {
        QString text;
        QString key;  // the values of this group and of those around it
        int level = 0;
        int firstRecord = -1;
        int count = 0;
    };

    void Build(const TcxGridTableView& view, bool opensAll = false);

    int Count() const { return int(rows_.size()); }
    int RecordAt(int row) const { return rows_[size_t(row)] >= 0 ? rows_[size_t(row)] : -1; }
    const Group* GroupAt(int row) const {  // null for a record
        return rows_[size_t(row)] < 0 ? &groups_[size_t(-rows_[size_t(row)] - 1)] : nullptr;
    }
    int RowOf(int record) const;  // -1 when it is not shown

    bool IsOpen(const Group& group) const { return !closed_.contains(group.key); }
    void Toggle(const Group& group);
    void OpenAll() { closed_.clear(); }
    void CloseAll();

    // Kept in step without building them anew.
    void Append(int firstRecord, int count);
    void Insert(int record);  // as the first row
    void Remove(int record);

private:
    void AddGroups(const TcxGridTableView& view, const std::vector<int>& records, bool opensAll);

    std::vector<int> rows_;  // the number of a record, or -1 - that of a group
    std::vector<Group> groups_;
    std::set<QString> closed_;
};
