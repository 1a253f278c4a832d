#pragma once

#include "framework/foundation/record_tree.h"

// The suite's catalogue: its modules and programs with their names. Each product line has its own tables, which store
// the number of a text instead of each name.

struct TModulMas {
    int ModulNo = 0;
    int ModulAd = 0;  // number of the text with its name
};

struct TProgramMas {
    int ProgramNo = 0;
    QString ProgramSt;  // its name, 255 characters at most
    TModulMas Modul;    // only its number
};

// Returns the module whose texts are the names of modules and programs.
int GetProductModuleNumber();
// Returns the name of the product line's own "MODUL" or "PROGRAM" table.
QString CatalogueTable(const QString& table);

// TModulEngine and TProgramEngine read an entry once and keep it. An entry that was not found is read again the next
// time.
class TModulEngine {
public:
    bool FindIt(int module);
    const TModulMas* ModulMas() const { return found_; }  // found by the last search; null when it failed

private:
    const TModulMas* found_ = nullptr;
    TRecordTree<TModulMas> modules_;
};

class TProgramEngine {
public:
    bool FindIt(int module, int program);
    const TProgramMas* ProgramMas() const { return found_; }

private:
    const TProgramMas* found_ = nullptr;
    TRecordTree<TProgramMas> programs_;
};

class TModulProgManager {
public:
    // Each thread has its own, so reports can look up names while the window thread does the same.
    static TModulProgManager& Instance();

    int ModulFindIt(int module);  // number of the text with its name, or -1 for an unknown module
    QString ProgFindIt(int module, int program);
    int GetKulMdlNo() const { return GetProductModuleNumber(); }
    QString GetModulNameStr(int module);
    // Returns two lines such as "Modül: Personel (301)" and "Program: Sicil Kartı (1)".
    QString GetModulPrgramNameStr(int module, int program);

private:
    TModulEngine modules_;
    TProgramEngine programs_;
};

inline QString GetModulName(int module) { return TModulProgManager::Instance().GetModulNameStr(module); }
inline QString GetProgramName(int module, int program) {
    return TModulProgManager::Instance().ProgFindIt(module, program);
}

// Return the names as menus show them, or an empty text when the catalogue lacks the entry.
QString GetModulCaption(int module);
QString GetProgramCaption(int module, int program);
