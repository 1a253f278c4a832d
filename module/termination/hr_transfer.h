#pragma once

#include <optional>
#include <vector>

#include "platform/runtime/text.h"

class TDataSet;

// Makes or updates the person that the human-resources module keeps for an employee. Which column of the card goes to
// which field, of the person or of an object that he refers to, is the business unit's own choice (PERSICMATCH).
class HrTransfer {
public:
    explicit HrTransfer(int businessUnit);

    bool HasFieldMatches() const { return !person_.fields.empty(); }
    // Of a row of HRBORDROJOIN; in the caller's transaction.
    void Transfer(const TDataSet& employee) const;

private:
    struct Node {
        QString id;               // in the module's catalogue of fields
        QString column;           // of the object above
        QString source;           // of a plain field: the payroll's column
        QString table;            // of an object
        bool isLookedUp = false;  // an object that is only looked up by its fields
        std::vector<Node> fields;
    };

    static void AddFieldPath(Node& object, const QStringList& path, const QString& source);
    static void ResolveHrFieldNames(Node& object);
    int FindPerson(const TDataSet& employee) const;
    // The key of the object's row; 0 for none. With `storedKey`, that row is updated.
    int Write(const Node& object, const TDataSet& employee, std::optional<int> storedKey) const;

    const int businessUnit_;
    Node person_;
};
