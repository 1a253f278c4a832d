#pragma once

#include <optional>

#include "framework/forms/record_tools.h"

// Tags are words that users attach to a record, or to a program in the menu.

enum TZelvarTagType { zttData, zttMenu };

// The tables of the tagged record, each with the view through which reports find it.
using TZelvarTagDetailItemTableViewInfos = std::vector<TTagMasterTableDataArrayDetail>;

// A tagged record or program.
struct TZelvarTagDetailItem {
    // The first is for records, the second for programs. Each does nothing if the item has the other type.
    void PrepareData(const QStringList& pLogKeyData, const TZelvarTagDetailItemTableViewInfos& pTagMasterTableData);
    void PrepareData(const QString& pMenuCaption);

    QString TaggedData;  // key of the record, or caption of the program
    TZelvarTagType TagType = zttData;
    int ModulNo = 0;
    int ProgramNo = 0;
    QString ParamVal;  // the text that is shown for it, as JSON
    TZelvarTagDetailItemTableViewInfos TableViewList;
    int Inckeyno = 0;  // 0 until it is stored
};

// A tag with items that have it. Items contains those that were read or added, but not always all of them.
struct TZelvarTag {
    // Returns nothing if no item has the tag. A module or program of -1 means any.
    static std::optional<TZelvarTag> GetTag(const QString& ATagValue, bool ALoadDetails, int pModulNo, int pProgNo);
    // Removes the tag from one item. If that was the last one, the tag itself is deleted, too.
    static void DeleteTagTra(int pTagTraId);
    static void DeleteTagTraTableViews(int pTagTraId);

    void SaveOrUpdate();  // saves the tag with all its items, or nothing

    int TagId = -1;
    QString TagValue;
    std::vector<TZelvarTagDetailItem> Items;
};

struct TZelvarTagList : std::vector<TZelvarTag> {
    // Returns the tags in alphabetical order. An argument that is -1 or empty is no condition.
    static TZelvarTagList GetTags(int AmodulNo, int AProgNo, std::optional<TZelvarTagType> ATagType,
                                  const QString& ATagValue, const QString& ATaggedData, const QString& AparamValues);
};
