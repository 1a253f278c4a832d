#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "platform/runtime/object.h"

// A program with the rights that the user can tick for it.
class TWidgetRights : public TObject {
    Q_OBJECT
    Q_PROPERTY(int ModNo MEMBER ModNo)
    Q_PROPERTY(QString ModName MEMBER ModName)
    Q_PROPERTY(int ProgNo MEMBER ProgNo)
    Q_PROPERTY(QString ProgName MEMBER ProgName)
    Q_PROPERTY(bool Kayit MEMBER Kayit)
    Q_PROPERTY(bool Silme MEMBER Silme)
    Q_PROPERTY(bool Duzeltme MEMBER Duzeltme)
    Q_PROPERTY(bool Operasyon MEMBER Operasyon)
    Q_PROPERTY(QString ModInfo READ ModInfo)

public:
    int ModNo = 0;
    QString ModName;
    int ProgNo = 0;
    QString ProgName;
    bool Kayit = false;
    bool Silme = false;
    bool Duzeltme = false;
    bool Operasyon = false;
    QString ModInfo() const { return QString::number(ModNo) + u'-' + ModName; }
};

// The programs of all modules. `checkLogMapping` leaves only those that keep a log, `checkLinks` only those that have a
// form link.
class TModuleEngine {
public:
    TModuleEngine(bool checkLogMapping, bool checkLinks) { FillList(checkLogMapping, checkLinks); }

    const std::vector<std::unique_ptr<TWidgetRights>>& List() const { return list_; }
    const std::map<QString, QString>& PrognameDictionary() const { return names_; }  // names by "MODULE#PROGRAM"
    void FillList(bool checkLogMapping, bool checkLinks);
    void ClearList() { list_.clear(); }
    bool CheckControl() const;  // whether anything is ticked
    void SelectAll(bool select);
    void SelectRow(bool select, int index);                // raises EListError for a wrong index
    void SelectCol(bool select, const QString& property);  // "Kayit", "Silme", "Duzeltme" or "Operasyon"

private:
    std::vector<std::unique_ptr<TWidgetRights>> list_;
    std::map<QString, QString> names_;
};

// Returns whether a form link to that program lets users pick a record. The form links set this function.
extern bool (*FormLinkHasLookup)(int module, int program);
