/*
 * Turns a payslip into blocks of labelled rows, and those into a drawn page or HTML. The
 * constructor formats all texts and figures, so ToPage and ToHtml need no payroll data and show
 * the same blocks. ToPage fits them into two columns and lowers the rows if they don't fit
 * otherwise. PayslipDocument stores designs as bytes, compressed in packs, and a page is laid out
 * again whenever it is asked for.
 */
#include "module/payslips/payslip_design.h"

#include <QDataStream>
#include <QIODevice>

#include "framework/messaging/dizayn_basim_obj.h"
#include "module/common/file_text.h"
#include "module/common/payroll_settings.h"

namespace {

using Block = PayslipDesign::Block;
using Entry = PayslipDesign::Entry;

// Half a cent is the limit: 0.004 counts as 0, but 0.005 doesn't. Money passes a plain 0 for such
// values, so that -0.004 doesn't bring its sign along.
bool RoundsToZero(double value) { return std::abs(value) < 0.005; }
QString Money(double value) {
    return FormatAmountField(30, AmountDecimals(), true, RoundsToZero(value) ? 0 : value).trimmed();
}
// Has two decimals, whatever the setting for amounts is. A quantity of 0 gives blanks, which
// trimming turns into an empty text, and DrawBlock then gives its room to the label.
QString Quantity(double value) { return FormatAmountField(30, 2, false, value).trimmed(); }

// Creates a block of figures, without those that are 0.
Block FigureBlock(const QString& title, std::initializer_list<std::pair<QStringView, double>> figures) {
    Block block{title};
    // If all figures are 0, the block has a title but no entries, and the constructor of
    // PayslipDesign removes it.
    for (const auto& [label, value] : figures)
        if (!RoundsToZero(value)) block.entries.push_back({label.toString(), {}, Money(value)});
    return block;
}

// Creates a block of texts. A text that is too long for one row continues in the next, so that its letters stay
// readable.
Block TextBlock(const QString& title, std::initializer_list<std::pair<QStringView, QString>> texts) {
    constexpr qsizetype lettersOfRow = 34;
    Block block{title};
    for (const auto& [label, text] : texts) {
        QString rest = text.trimmed(), rowLabel = label.toString();
        // An empty text adds no row, so its label doesn't appear either.
        while (!rest.isEmpty()) {
            // The search goes back from position 34, so up to 34 letters stay in the row. A text
            // of 40 letters with its last suitable blank at 30 gives rows of 30 and 9. Without a
            // blank to break at, the whole rest goes into one row.
            const qsizetype blank = rest.size() > lettersOfRow ? rest.lastIndexOf(u' ', lettersOfRow) : -1;
            const qsizetype end = blank > 0 ? blank : rest.size();
            // The label is emptied after its first use, so continued rows have none.
            block.entries.push_back({std::exchange(rowLabel, {}), {}, rest.left(end)});
            rest = rest.mid(end).trimmed();
        }
    }
    return block;
}

Block ItemBlock(const QString& title, const Payslip& slip, ItemKind kind) {
    // Total leaves out hidden items just as the loop does, so the rows shown add up to it.
    Block block{title, {}, {u"Toplam"_s, {}, Money(slip.Total(kind))}};
    for (const PayslipItem& item : slip.items[kind]) {
        if (item.IsHidden()) continue;
        const QString heads =
            slip.isSummary && item.employeeCount > 0 ? u" (%1 kişi)"_s.arg(item.employeeCount) : QString();
        // If an item was entered as an amount, its quantity is the same number, so it isn't shown.
        const bool isCounted = kind <= Allowance && item.quantity != item.amount;
        block.entries.push_back(
            {item.name + heads, isCounted ? Quantity(item.quantity) : QString(), Money(item.amount)});
    }
    return block;
}

Block EmployeeHead(const Payslip& slip) {
    const PayslipEmployee& e = slip.employee;
    // A missing date is 0 and becomes an empty text, for which TextBlock makes no row. An employee
    // who hasn't left therefore has no exit row.
    const auto date = [](TDateTime day) { return day > 0 ? DateToText(day) : QString(); };
    const QString kind = e.wageKind == 'S' ? u"saatlik"_s : e.wageKind == 'G' ? u"günlük"_s : u"aylık"_s;
    // The agreed net wage takes precedence. The wage is called a difference only if it is paid in
    // another month than the one it belongs to.
    const QStringView wage = e.isNetPaid ? u"Net Ücreti" : slip.period != slip.paidIn ? u"Ücret Farkı" : u"Brüt Ücreti";
    return TextBlock(u"Personel"_s, {{u"Adı Soyadı", e.Name()},
                                     {u"Sicil No", e.number},
                                     {u"T.C. Kimlik No", e.identityNumber},
                                     {u"SGK No", e.sskNumber},
                                     {u"Ünvanı", e.title},
                                     {u"Bölümü", e.groupName.isEmpty() ? e.group : e.groupName},
                                     {u"Giriş Tarihi", date(e.entry)},
                                     {u"Çıkış Tarihi", date(e.exit)},
                                     {wage, Money(slip.Ucreti) + u" ("_s + kind + u')'}});
}

Block SummaryHead(const Payslip& slip) {
    Block block = TextBlock(
        u"Kapsam"_s, {{u"Kişi Sayısı", QString::number(slip.personel)}, {u"Ücretler Toplamı", Money(slip.Ucreti)}});
    // The groups are added directly instead of through TextBlock, so they aren't wrapped, and a
    // group without a value still shows its caption.
    for (const Payslip::GroupField& field : slip.groupedBy)
        block.entries.push_back({field.caption.trimmed(), {}, (field.value + u' ' + field.description).trimmed()});
    return block;
}

std::vector<Block> PayColumn(const Payslip& s) {
    const puantaj_record& p = s.tpj;
    // The rows must add up to the net pay. This one shows the rest, such as a remitted tax or a flight allowance.
    const double other = RoundAmount(p.net_ucret) - RoundAmount(p.top_kazanc) + RoundAmount(p.top_yasal_kes) +
                         RoundAmount(p.top_ozel_kes) + s.tersBakiye - RoundAmount(s.Refund()) - p.yuv_miktari;
    // With earnings of 1000, legal deductions of 300, private ones of 100, a debt of 50, a refund
    // of 40 and a rounding of 0.50, the rows give 590.50. If the net pay is 600.50, `other` is 10
    // and appears as an addition. Deductions are passed with a minus sign so that the column can
    // be added up as printed.
    return {
        ItemBlock(u"Kazançlar"_s, s, Earning), ItemBlock(u"Sosyal Yardımlar"_s, s, Allowance),
        ItemBlock(u"Özel Kesintiler"_s, s, Deduction), ItemBlock(u"Muafiyetler"_s, s, Exemption),
        FigureBlock(u"Brütten Nete"_s,
                    {{u"Toplam Kazanç", p.top_kazanc},
                     {u"Yasal Kesintiler", -p.top_yasal_kes},
                     {u"Özel Kesintiler", -p.top_ozel_kes},
                     {u"Geçen Aydan Kalan Borç", -s.tersBakiye},
                     {s.paidIn.year < 2008 ? u"Özel Gider İndirimi" : u"Asgari Geçim İndirimi", s.Refund()},
                     {u"Yuvarlama", p.yuv_miktari},
                     {other > 0 ? u"Diğer Eklenenler" : u"Diğer Düşülenler", other}}),
        // Negative nets are not paid out, but owed by the employees.
        FigureBlock(u"Net Ödenecek Tutarın İçinde"_s, {{u"Eksi Netler Toplamı", s.isSummary ? s.negativeNets : 0}})};
}

std::vector<Block> LawColumn(const Payslip& s) {
    const puantaj_record& p = s.tpj;
    Block legal = FigureBlock(u"Yasal Kesintiler"_s, {{u"SGK Primi", s.ordinaryPremiums.worker},
                                                      {u"Sosyal Güvenlik Destek Primi", s.retireePremiums.worker},
                                                      {u"İşsizlik Sigortası Primi", p.isz_isci},
                                                      {u"Gelir Vergisi", p.gv_tut},
                                                      {u"Damga Vergisi", p.dv_tut},
                                                      {u"Tasarruf Kesintisi", p.tas_isci}});
    // The total comes from the payroll record, not from adding these rows, so it equals the legal
    // deductions that PayColumn subtracts.
    legal.total = {u"Toplam"_s, {}, Money(p.top_yasal_kes)};
    // Most employees' figures fill only some of these blocks. Those that stay without entries are
    // removed later, so an employee without research work sees no Ar-Ge heading.
    return {legal,
            FigureBlock(u"Günler ve Matrahlar"_s, {{u"Çalışma Günü", s.workedDays},
                                                   {u"SGK Günü", double(p.ssk_norm_gun + p.ssk_izin_gun)},
                                                   {u"SGK Matrahı", p.ssk_isci_mat_hes},
                                                   {u"Gelir Vergisi Matrahı", p.gv_mat_hes},
                                                   {u"Kümülatif Gelir Vergisi Matrahı", s.kumGvMat},
                                                   {u"Kümülatif Gelir Vergisi", s.kumGv},
                                                   {u"Damga Vergisi Matrahı", p.dv_mat_hes}}),
            FigureBlock(u"İndirim ve İstisnalar"_s, {{u"Asgari Ücret Gelir Vergisi İstisnası", p.ASGUCRGV_IND},
                                                     {u"Asgari Ücret Damga Vergisi İstisnası", p.ASGUCRDV_IND},
                                                     {u"Engellilik İndirimi", p.sak_indirim},
                                                     {u"Özel İndirim", p.ozel_indirim},
                                                     {u"Göçmen İndirimi", p.goc_indirim},
                                                     {u"Vergiden Muaf Tutar", p.top_gv_muaf}}),
            FigureBlock(u"Tavanı Aşan Kazançlar"_s,
                        {{u"Önceki Aylardan Devreden",
                          p.K5510M80_IKIONCEKIAY_SARKAN_TUTAR + p.K5510M80_BIRONCEKIAY_SARKAN_TUTAR},
                         {u"Bu Ay Matraha Eklenen",
                          p.K5510M80_IKIONCEKIAY_KULLANILAN_TUTAR + p.K5510M80_BIRONCEKIAY_KULLANILAN_TUTAR},
                         {u"Sonraki Aya Devreden", p.K5510M80_SARKAN_TUTAR}}),
            FigureBlock(u"Ar-Ge"_s, {{u"Ar-Ge Günü", s.research.days},
                                     {u"Uzaktan Çalışma Günü", s.research.remoteDays},
                                     {u"Uzaktan Ar-Ge Günü", s.research.remoteResearchDays},
                                     {u"Ar-Ge Brüt Kazancı", p.arge_brut},
                                     {u"Ar-Ge Gelir Vergisi Matrahı", p.arge_gv_mat_hes},
                                     {u"Diğer Gelir Vergisi Matrahı", s.research.otherTaxBase},
                                     {u"Hesaplanan Gelir Vergisi", s.research.tax},
                                     {u"İstisna Edilen Gelir Vergisi", s.research.exemptTax}}),
            FigureBlock(u"İşveren Payı"_s, {{u"SGK Primi", s.ordinaryPremiums.employer + s.retireePremiums.employer},
                                            {u"İşsizlik Sigortası Primi", p.isz_isvr},
                                            {u"SGK Primi Teşvikleri", p.ToplamSskTerkinTutari},
                                            {u"Gelir Vergisi Terkini", p.ToplamGvTerkinTutari},
                                            {u"Damga Vergisi Terkini", p.ToplamDVTerkinTutari},
                                            {u"Ücret Desteği", p.ToplamUcretTerkinTutari}})};
}

// --- Pages and HTML ---

constexpr double Margin = 36, Gap = 14, Inset = 3, UsualRow = 14;
// TColor holds blue in its highest byte and red in its lowest, so this is the same shade as
// #e6eaee in HtmlOf.
constexpr auto Shade = TColor(0xEEEAE6);
constexpr int Left = Qt::AlignLeft | Qt::AlignVCenter, Right = Qt::AlignRight | Qt::AlignVCenter;

// The title takes one row, and 0.6 of a row is the gap below the block. Three entries with a total
// make 5.6 rows. DrawBlock returns its height by the same formula, so both must change together.
double RowsOf(const Block& block) { return 1.6 + double(block.entries.size()) + !block.total.label.isEmpty(); }

double RowsOf(const std::vector<Block>& column) {
    // Starting at 1 leaves a spare row, and an empty column doesn't make ToPage divide by 0.
    double rows = 1;
    for (const Block& block : column) rows += RowsOf(block);
    return rows;
}

// Moves the last blocks of a long left column to the right one, before rows have to become lower.
std::array<std::vector<Block>, 2> BalanceColumns(std::array<std::vector<Block>, 2> columns, double rowsThatFit) {
    auto& [left, right] = columns;
    // Blocks are inserted at the right column's original end, each before those moved earlier, so
    // they keep their order: from A, B, C beside X, moving C and then B gives X, B, C.
    const auto end = std::ssize(right);
    // A block moves only while the left column is too long for the page and would still be longer
    // than the right one with that block added. The first block always stays.
    while (left.size() > 1 && RowsOf(left) > std::max(rowsThatFit, RowsOf(right) + RowsOf(left.back()))) {
        right.insert(right.begin() + end, left.back());
        left.pop_back();
    }
    return columns;
}

// Draws a block and returns its height. With `hasAmounts`, the values are aligned to the right. Otherwise they are
// texts beside their labels.
double DrawBlock(Page& page, const Block& block, QRectF row, bool hasAmounts) {
    // Saved because putEntry moves `row` down, and the frame at the end needs the top of the
    // title.
    const double top = row.top();
    // A usual row of 14 gives the upper limit of 8.68. A row lowered to 10 gives 7.2, so letters
    // shrink with their rows.
    const PageFont plain{.size = std::min(row.height() * 0.72, UsualRow * 0.62)};
    PageFont bold = plain;
    bold.bold = true;
    const auto put = [&](double from, double to, const QString& text, const PageFont& font, int alignment) {
        const QRectF place(row.left() + from * row.width(), row.top(), (to - from) * row.width(), row.height());
        if (!text.isEmpty()) page.texts.push_back({place.adjusted(Inset, 0, -Inset, 0), text, font, alignment});
    };
    const auto putEntry = [&](const Entry& entry, const PageFont& font) {
        row.translate(0, row.height());
        // Amounts need less room than texts, so their labels get 70% of the width, or 54% beside a
        // quantity. Blocks of texts have no quantities. One would have no room there, since its
        // place would end at 34%.
        const double valueFrom = hasAmounts ? 0.7 : 0.34;
        put(0, entry.quantity.isEmpty() ? valueFrom : 0.54, entry.label, font, Left);
        put(0.54, valueFrom, entry.quantity, font, Right);
        put(valueFrom, 1, entry.value, font, hasAmounts ? Right : Left);
    };
    page.boxes.push_back({row, Shade});
    put(0, 1, block.title, bold, Left);
    for (const Entry& entry : block.entries) putEntry(entry, plain);
    if (!block.total.label.isEmpty()) {
        // Drawn before putEntry moves on, so the line lies between the last entry and the total.
        page.lines.push_back({QLineF(row.bottomLeft(), row.bottomRight())});
        putEntry(block.total, bold);
    }
    // `row` is now the last one drawn, so the frame ends there. The returned height is 0.6 of a
    // row more, which keeps the next block apart.
    page.AddFrame(QRectF(QPointF(row.left(), top), row.bottomRight()));
    return RowsOf(block) * row.height();
}

QString HtmlOf(const Block& block, bool hasAmounts) {
    const QString align = hasAmounts ? u" align=\"right\""_s : QString();
    // The opening tr tag is left to the caller, so that the total's row can be bold.
    const auto row = [&align](const Entry& entry) {
        // All values go in with a single arg call, so a %1 inside an item's name isn't replaced by
        // a later value.
        return u"<td>%1</td><td align=\"right\">%2</td><td%3>%4</td></tr>"_s.arg(
            entry.label.toHtmlEscaped(), entry.quantity, align, entry.value.toHtmlEscaped());
    };
    QString html = u"<tr><th colspan=\"3\" align=\"left\" bgcolor=\"#e6eaee\">%1</th></tr>"_s.arg(block.title);
    for (const Entry& entry : block.entries) html += u"<tr>"_s + row(entry);
    return block.total.label.isEmpty() ? html : html + u"<tr style=\"font-weight:bold\">"_s + row(block.total);
}

}  // namespace

PayslipDesign::PayslipDesign(const Payslip& slip, const PayslipOptions& options)
    : company(slip.company.title), period(slip.period.Caption()) {
    const PayslipCompany& c = slip.company;
    title = (options.isAdvance ? u"Avans "_s
             : options.Fark()  ? u"Fark "_s
                               : u"Ücret "_s) +
            (slip.isSummary ? u"Bordrosu İcmali"_s : u"Bordrosu"_s);
    headBlocks = {slip.isSummary ? SummaryHead(slip) : EmployeeHead(slip),
                  TextBlock(u"İşyeri"_s, {{u"İşyeri SGK No", c.sskNumber + c.sskCheckDigits},
                                          {u"Vergi Dairesi", c.taxOffice},
                                          {u"Vergi No", c.taxNumber},
                                          {u"Mersis No", c.mersisNumber},
                                          {u"Ticaret Sicil No", c.tradeNumber},
                                          {u"Merkezi", c.headquarters},
                                          {u"Web Adresi", c.web}})};
    // For an advance that a payroll item deducts, the columns stay empty, and the page shows just
    // the heads and the paid amount.
    if (options.FAvansBordroKesintiNo >= 0) {
        // The paid advance is the amount that the month's payroll deducts again.
        net = {u"Ödenen Avans"_s, {}, Money(slip.PaidAdvance(options.FAvansBordroKesintiNo))};
    } else {
        columns = {PayColumn(slip), LawColumn(slip)};
        // Empty blocks must go before the layout, since they would take up rows and print bare
        // titles.
        for (std::vector<Block>& column : columns)
            std::erase_if(column, [](const Block& block) { return block.entries.empty(); });
        net = {u"Net Ödenecek"_s, {}, Money(slip.tpj.net_ucret)};
    }
    // A summary has nobody to sign for it. Its receipt stays empty, and ToPage then leaves out the
    // signature.
    if (!slip.isSummary)
        receipt = u"%1 ayına ait %2 aldım."_s.arg(period, options.isAdvance ? u"avansımı"
                                                          : options.Fark()  ? u"ücret farkımı"
                                                                            : u"ücretimi");
}

Page PayslipDesign::ToPage() const {
    constexpr double headline = 24, netHeight = 26, signature = 50;
    Page page;
    const double width = page.size.width() - 2 * Margin;
    const double half = (width - Gap) / 2;
    const auto columnAt = [half](size_t index) { return Margin + double(index) * (half + Gap); };
    double y = Margin;
    page.texts.push_back({QRectF(Margin, y, half, headline), company, {.size = 12, .bold = true}, Left});
    page.texts.push_back(
        {QRectF(columnAt(1), y, half, headline), title + u", "_s + period, {.size = 12, .bold = true}, Right});
    y += headline + Gap / 2;

    // The two heads stand side by side, and the taller one decides where the columns start.
    double height = 0;
    for (size_t i = 0; i < 2; ++i)
        height = std::max(height, DrawBlock(page, headBlocks[i], QRectF(columnAt(i), y, half, UsualRow), false));
    y += height;

    // Space for the net pay and the signature is set aside first, so both still fit when the
    // columns fill the page.
    const double room = page.size.height() - Margin - signature - netHeight - y;
    // Balancing counts in usual rows, so blocks change columns before any row is lowered.
    const auto placed = BalanceColumns(columns, room / UsualRow);
    height = 0;
    for (size_t i = 0; i < 2; ++i) {
        // A room of 420 holds 30 usual rows. A column of 40 rows gets rows of 10.5 instead of 14,
        // while a shorter one beside it keeps 14.
        const double rows = RowsOf(placed[i]);
        double used = 0;
        for (const Block& block : placed[i])
            used += DrawBlock(page, block, QRectF(columnAt(i), y + used, half, std::min(UsualRow, room / rows)), true);
        height = std::max(height, used);
    }
    // The net pay follows the longer column directly instead of standing at the foot of the page.
    const QRectF total(Margin, y + height, width, netHeight);
    const QRectF inside = total.adjusted(Inset, 0, -Inset, 0);
    page.boxes.push_back({total, Shade});
    page.AddFrame(total, 1);
    page.texts.push_back({inside, net.label, {.size = 13, .bold = true}, Left});
    page.texts.push_back({inside, net.value, {.size = 13, .bold = true}, Right});
    if (receipt.isEmpty()) return page;

    // The line lies 36 below the net pay, and the caption of 14 beneath it ends exactly at the 50
    // that were set aside for the signature.
    const double line = total.bottom() + signature - UsualRow;
    page.texts.push_back({QRectF(Margin, total.bottom() + Gap, half, UsualRow), receipt, {.size = 9}, Left});
    page.lines.push_back({QLineF(columnAt(1) + half / 3, line, Margin + width, line)});
    page.texts.push_back(
        {QRectF(columnAt(1) + half / 3, line, 2 * half / 3, UsualRow), u"İmza"_s, {.size = 9}, Qt::AlignCenter});
    return page;
}

// Uses the blocks in their original columns, one below the other. Nothing has to fit a page here,
// so no balancing is needed, and the receipt with its signature is left out.
QString PayslipDesign::ToHtml() const {
    QString html =
        u"<html><body style=\"font-family:sans-serif\"><h2>%1</h2><h3>%2, %3</h3><table cellpadding=\"3\" width=\"560\">"_s
            .arg(company.toHtmlEscaped(), title, period);
    for (const Block& block : headBlocks) html += HtmlOf(block, false);
    for (const std::vector<Block>& column : columns)
        for (const Block& block : column) html += HtmlOf(block, true);
    return html + u"</table><h3>%1: %2</h3></body></html>"_s.arg(net.label, net.value);
}

// Passes each part of the design to `streamValue`, which writes it to a stream or reads it from there.
template <class Pass>
static void StreamDesign(PayslipDesign& design, Pass streamValue) {
    // When writing, the count is the list's own size and resize changes nothing. When reading, the
    // count is replaced by the stored one, and resize creates the elements that are filled next.
    const auto list = [&streamValue](auto& items) {
        auto count = quint32(items.size());
        streamValue(count);
        items.resize(count);
    };
    const auto entry = [&streamValue](Entry& e) {
        for (QString* text : {&e.label, &e.quantity, &e.value}) streamValue(*text);
    };
    const auto block = [&](Block& b) {
        streamValue(b.title);
        list(b.entries);
        std::ranges::for_each(b.entries, entry);
        entry(b.total);
    };
    // Writing and reading share this order, so they can't get out of step. A new member of the
    // design must be passed here too, or it is lost when a page is stored.
    for (QString* text : {&design.company, &design.title, &design.period, &design.receipt}) streamValue(*text);
    entry(design.net);
    // No count is stored for the head blocks, unlike the columns, so a new design must already
    // have as many of them as were written.
    std::ranges::for_each(design.headBlocks, block);
    for (std::vector<Block>& column : design.columns) {
        list(column);
        std::ranges::for_each(column, block);
    }
}

void PayslipDocument::Add(PayslipDesign design) {
    // The document is named after its first page.
    if (Title.isEmpty()) Title = design.title;
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    StreamDesign(design, [&stream](const auto& value) { stream << value; });
    unpackedPages_.append(bytes);
    // Pages collect uncompressed until a pack is full, so all packs hold the same number of pages.
    // BytesAt relies on this to find a page by division.
    if (unpackedPages_.size() != PagesInPack) return;
    QByteArray pack;
    QDataStream packing(&pack, QIODevice::WriteOnly);
    // Writes the collected pages and empties the list in one step, so the next pack starts from
    // nothing.
    packing << std::exchange(unpackedPages_, {});
    packs_.push_back(qCompress(pack));
    // Releases the spare capacity of the compressed bytes, since they are kept as long as the
    // document.
    packs_.back().squeeze();
}

QByteArray PayslipDocument::BytesAt(int index) const {
    // The newest pages aren't in a pack yet. If packs held 100 pages and there were two, index 205
    // would be the unpacked page 5, and index 105 page 5 of the second pack.
    if (index >= PackedCount()) return unpackedPages_.at(index - PackedCount());
    QByteArrayList pages;
    // The whole pack is uncompressed for a single page, and the result isn't kept for the next
    // call.
    QDataStream pack(qUncompress(packs_.at(size_t(index / PagesInPack))));
    pack >> pages;
    return pages.at(index % PagesInPack);
}

PayslipDocument PayslipDocument::CopyPages(const std::vector<int>& indexes) const {
    PayslipDocument part;
    part.Title = Title;
    // Copies the stored bytes without rebuilding the designs, in the order of `indexes`. The part
    // has no packs, so its indexes lead straight to the unpacked pages.
    for (const int index : indexes) part.unpackedPages_.append(BytesAt(index));
    return part;
}

Page PayslipDocument::PageAt(int index) const {
    QDataStream stream(BytesAt(index));
    PayslipDesign design;
    // Reads into the empty design what Add wrote, and the layout is then computed afresh from it.
    StreamDesign(design, [&stream](auto& value) { stream >> value; });
    return design.ToPage();
}

QString PayslipFileName(const Payslip& slip) {
    // Employee 125 in March 2024 gives ENV_125_202403.Pdf. The number is made fit for a file name
    // first, as it may contain other characters than digits.
    return u"ENV_%1_%2.Pdf"_s.arg(GetSafeFileName(slip.employee.number),
                                  QString::number(slip.period.year * 100 + slip.period.month));
}
