#pragma once

#include <QSet>
#include <map>
#include <span>
#include <vector>

#include "platform/runtime/variant.h"

class CxRanks;
class TcxGridColumn;
class TcxGridTableView;

// What a view shows of its records: those that the filter leaves, sorted, and in groups that can be closed. An open
// group may end with a footer.
class CxRows {
public:
    struct Group {
        QString text;
        QString key;  // the values of this group and of those around it
        int level = 0;
        int begin = 0;  // among Records
        int end = 0;
        int Count() const { return end - begin; }
    };

    void Build(const TcxGridTableView& view);
    void BuildAllInOrder(int records);  // all of them, as they came
    bool ShowsAllInOrder() const { return showsAllInOrder_; }
    // After groups were opened or closed, without sorting again.
    void LayOut(bool withFooters);

    int Count() const { return int(rows_.size()); }
    int RecordAt(int row) const;          // -1 for the rows of a group itself, and outside
    const Group* GroupAt(int row) const;  // of a title or a footer, else null
    bool IsFooter(int row) const { return GroupAt(row) && (-1 - rows_[size_t(row)]) % 2 == 1; }
    int RowOf(int record) const;  // -1 when it is not shown
    int RowOfGroup(const QString& key) const;
    const std::vector<int>& Records() const { return records_; }  // those of closed groups as well

    bool IsOpen(const Group& group) const { return !closedGroups_.contains(group.key); }
    void Toggle(const Group& group);
    void OpenAll() { closedGroups_.clear(); }
    void CloseAll();
    bool OpenGroupsOf(int record);  // false when there was nothing to open

    // Of the whole without a group. Null where there is nothing to sum up.
    Variant Summary(const TcxGridColumn& column, const Group* group) const;
    void ClearSummaries() { summaries_.clear(); }

    // Records came or went: the rows go on meaning the same ones.
    void Append(int firstRecord, int count);
    void AddRecordWithoutRow(int record);  // for one that gets no row yet
    void Remove(int record);

private:
    void AddGroups(const TcxGridTableView& view, const std::vector<CxRanks>& ranks);
    size_t LayOutGroup(size_t index, bool withFooters);
    void ClearCaches();

    std::vector<int> records_;
    std::vector<Group> groups_;  // each before those that it holds
    std::vector<int> rows_;      // a record; or -1 - 2 * group for a title, and one less for a footer
    QSet<QString> closedGroups_;
    bool showsAllInOrder_ = true;
    mutable std::vector<int> rowOfRecord_;  // made when it is asked for
    mutable std::map<std::pair<const TcxGridColumn*, const Group*>, Variant> summaries_;
};
