// The suite's message-text library. The texts of a module are in a file texts/MODULE.txt: each line has a number, a tab
// and the text. A text in double quotes keeps the blanks at its ends.

#include <QFile>
#include <array>
#include <mutex>
#include <unordered_map>

#include "framework/foundation/library_slots.h"
#include "framework/foundation/module_numbers.h"

namespace {

class TextSet {
public:
    const QString& Find(int moduleNo, int textNo) {
        std::call_once(read_, [&] { Read(moduleNo); });
        const auto found = texts_.find(textNo);
        return found == texts_.end() ? PlaceholderFor(moduleNo, textNo) : found->second;
    }

private:
    void Read(int moduleNo);
    const QString& PlaceholderFor(int moduleNo, int textNo);

    std::once_flag read_;
    std::unordered_map<int, QString> texts_;
    std::mutex mutex_;
    std::unordered_map<int, QString> missing_;
};

void TextSet::Read(int moduleNo) {
    QFile file(u":/texts/%1.txt"_s.arg(moduleNo));
    if (!file.open(QIODevice::ReadOnly)) return;
    const QString content = QString::fromUtf8(file.readAll());
    for (const QStringView line : QStringView(content).tokenize(u'\n', Qt::SkipEmptyParts)) {
        const qsizetype tab = line.indexOf(u'\t');
        QStringView text = line.sliced(tab + 1);
        if (text.size() > 1 && text.startsWith(u'"') && text.endsWith(u'"')) text = text.sliced(1, text.size() - 2);
        texts_.emplace(line.first(tab).toInt(), text.toString());
    }
}

// Returns a text that tells the user which number has no text, and writes the same to the log once.
const QString& TextSet::PlaceholderFor(int moduleNo, int textNo) {
    const std::lock_guard lock(mutex_);
    const auto [entry, isNew] = missing_.try_emplace(textNo, u"Metin %1/%2"_s.arg(moduleNo).arg(textNo));
    if (isNew) qWarning("Module %d has no text %d", moduleNo, textNo);
    return entry->second;
}

void GetMessage(int modulePosition, int /*language*/, int textNo, QString& text, DataGlobal, LibraryHandle&) {
    static std::array<TextSet, ModuleCount> sets;
    text = sets[size_t(modulePosition)].Find(GetModulNo(modulePosition), textNo);
}

const struct TextLibrary : OfferedLibrary {
    TextLibrary() : OfferedLibrary(u"Kandrel.DLL"_s) { Export<GetMessageExport>("GetMessage", GetMessage); }
} library;

}  // namespace
