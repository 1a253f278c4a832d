#pragma once

#include <optional>

#include "framework/forms/record_tools.h"

// Free words that users hang on a record, or on a program of the menu.

enum TZelvarTagType { zttData, zttMenu };

// A table of the tagged record, and the view through which reports find it.
using TZelvarTagDetailItemTableViewInfos = std::vector<TTagMasterTableDataArrayDetail>;

// One tagged thing.
struct TZelvarTagDetailItem {
    // Each does nothing for an item of the other type.
    void PrepareData(const QStringList& pLogKeyData, const TZelvarTagDetailItemTableViewInfos& pTagMasterTableData);
    void PrepareData(const QString& pMenuCaption);

    QString TaggedData;  // the key of the record, or the caption
    TZelvarTagType TagType = zttData;
    int ModulNo = 0;
    int ProgramNo = 0;
    QString ParamVal;  // what is shown of it, as JSON
    TZelvarTagDetailItemTableViewInfos TableViewList;
    int Inckeyno = 0;  // 0 until it is stored
};

// A word with things that have it: those that were read or added, never all of them for sure.
struct TZelvarTag {
    // Nothing when no thing has the word. -1 stands for any module or program.
    static std::optional<TZelvarTag> GetTag(const QString& ATagValue, bool ALoadDetails, int pModulNo, int pProgNo);
    // Takes the word off one thing. The word itself goes with the last thing that has it.
    static void DeleteTagTra(int pTagTraId);
    static void DeleteTagTraTableViews(int pTagTraId);

    void SaveOrUpdate();  // with its items, whole or not at all

    int TagId = -1;
    QString TagValue;
    std::vector<TZelvarTagDetailItem> Items;
};

struct TZelvarTagList : std::vector<TZelvarTag> {
    // In the order of their words. -1 and empty texts ask for nothing.
    static TZelvarTagList GetTags(int AmodulNo, int AProgNo, std::optional<TZelvarTagType> ATagType,
                                  const QString& ATagValue, const QString& ATaggedData, const QString& AparamValues);
};
