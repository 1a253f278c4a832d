#pragma once

#include <QSet>
#include <map>
#include <span>
#include <vector>

#include "platform/runtime/variant.h"

class CxRanks;
class TcxGridColumn;
class TcxGridTableView;

// The rows that a view shows: the records that pass the filter, sorted, and in groups that can be closed. An open group
// may end with a footer.
class CxRows {
public:
    struct Group {
        QString text;
        QString key;  // the values of this group and of the groups that contain it
        int level = 0;
        int begin = 0;  // position in Records()
        int end = 0;
        int Count() const { return end - begin; }
    };

    void Build(const TcxGridTableView& view);
    void BuildAllInOrder(int records);  // shows all records, neither sorted nor filtered
    bool ShowsAllInOrder() const { return showsAllInOrder_; }
    // Call this after groups were opened or closed. It doesn't sort again.
    void LayOut(bool withFooters);

    int Count() const { return int(rows_.size()); }
    int RecordAt(int row) const;          // -1 for group titles and footers, and outside
    const Group* GroupAt(int row) const;  // the group of a title or footer, otherwise null
    bool IsFooter(int row) const { return GroupAt(row) && (-1 - rows_[size_t(row)]) % 2 == 1; }
    int RowOf(int record) const;  // -1 when it is not shown
    int RowOfGroup(const QString& key) const;
    const std::vector<int>& Records() const { return records_; }  // including those of closed groups

    bool IsOpen(const Group& group) const { return !closedGroups_.contains(group.key); }
    void Toggle(const Group& group);
    void OpenAll() { closedGroups_.clear(); }
    void CloseAll();
    bool OpenGroupsOf(int record);  // false when there was nothing to open

    // Returns the summary of a group, or of all records if `group` is null. It is Null if there is nothing to
    // summarize.
    Variant Summary(const TcxGridColumn& column, const Group* group) const;
    void ClearSummaries() { summaries_.clear(); }

    // Call these when records are added or deleted, so that the rows still refer to the same records.
    void Append(int firstRecord, int count);
    void AddRecordWithoutRow(int record);  // the new record gets a row when the rows are rebuilt
    void Remove(int record);

private:
    void AddGroups(const TcxGridTableView& view, const std::vector<CxRanks>& ranks);
    size_t LayOutGroup(size_t index, bool withFooters);
    void ClearCaches();

    std::vector<int> records_;
    std::vector<Group> groups_;  // each before the groups inside it
    std::vector<int> rows_;      // a record, or -1 - 2 * group for the group's title, or one less for its footer
    QSet<QString> closedGroups_;
    bool showsAllInOrder_ = true;
    mutable std::vector<int> rowOfRecord_;  // built when it is first needed
    mutable std::map<std::pair<const TcxGridColumn*, const Group*>, Variant> summaries_;
};
