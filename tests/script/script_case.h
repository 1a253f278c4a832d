#pragma once

#include <QStringList>
#include <vector>

struct ScriptCase {
    QString path;
    QString title;
    int line = 0;
    QStringList script;
    QStringList expected;
};

// Reads the cases of files, and of all files in folders.
std::vector<ScriptCase> ReadScriptCases(const QStringList& paths);

// Runs the script on a new script control and returns the lines that it prints. If it fails, the last line is its
// error.
QStringList RunScript(const QString& script, int timeout);
