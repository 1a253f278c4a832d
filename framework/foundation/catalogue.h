#pragma once

#include "framework/foundation/record_tree.h"

// The suite's catalogue: which modules and programs there are and what they are called. Each product line has tables of
// its own; they hold text numbers, not names.

struct TModulMas {
    int ModulNo = 0;
    int ModulAd = 0;  // the number of its name
};

struct TProgramMas {
    int ProgramNo = 0;
    QString ProgramSt;  // its name, 255 characters at most
    TModulMas Modul;    // without its name
};

// The module whose texts are the catalogue's names.
int GetProductModuleNumber();
// The product line's own "MODUL" or "PROGRAM" table.
QString CatalogueTable(const QString& table);

// Both read an entry once and keep it. One that is not found is asked for again the next time.
class TModulEngine {
public:
    bool FindIt(int module);
    const TModulMas* ModulMas() const { return found_; }  // of the last successful search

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
    // The calling thread's, so that reports may ask beside the window thread.
    static TModulProgManager& Instance();

    int ModulFindIt(int module);  // the number of its name, -1 for an unknown module
    QString ProgFindIt(int module, int program);
    int GetKulMdlNo() const { return GetProductModuleNumber(); }
    QString GetModulNameStr(int module);
    // "Modül: Personel (301)" and "Program: Sicil Kartı (1)", on two lines.
    QString GetModulPrgramNameStr(int module, int program);

private:
    TModulEngine modules_;
    TProgramEngine programs_;
};

inline QString GetModulName(int module) { return TModulProgManager::Instance().GetModulNameStr(module); }
inline QString GetProgramName(int module, int program) {
    return TModulProgManager::Instance().ProgFindIt(module, program);
}

// As menus show them; empty for what the catalogue does not have.
QString GetModulCaption(int module);
QString GetProgramCaption(int module, int program);
