/*
 * Keeps parsed batches by shape and translates their steps one at a time on request. Find returns
 * a stored batch or parses a new one; Translate then resolves and writes the statement of a single
 * step. The result is stored in the shared batch, so later users of the same batch find that step
 * done.
 */
#include "platform/data/dialect/sql_translator.h"

#include "platform/data/dialect/sql_parser.h"
#include "platform/data/dialect/sql_resolver.h"

namespace {

// Programs build their statements from a few hundred patterns. Keeping more than that isn't worth the memory.
constexpr qsizetype MaxBatches = 500;

QStringView TextOf(QStringView text, const SqlToken& token) { return text.sliced(token.from, token.to - token.from); }

std::vector<SqlStep> MakeSteps(std::vector<SqlStatementPtr>& statements) {
    std::vector<SqlStep> steps;
    for (SqlStatementPtr& statement : statements) {
        SqlStep step{statement->kind};
        step.then = MakeSteps(statement->then);
        step.otherwise = MakeSteps(statement->otherwise);
        // Comes last, because the branches above are taken out of the statement.
        step.statement = std::move(statement);
        steps.push_back(std::move(step));
    }
    return steps;
}

}  // namespace

std::shared_ptr<SqlBatch> SqlTranslator::Find(const QString& text, const SqlShape& shape) {
    if (const auto known = batches_.find(shape.key); known != batches_.end()) {
        std::erase_if(*known, [](const auto& batch) { return batch->isHalfTranslated; });
        for (const auto& batch : *known) {
            // If a fixed literal was 10, a text with 20 in its place doesn't match and gets its
            // own batch under the same key.
            const bool same = std::all_of(
                batch->fixedLiterals.begin(), batch->fixedLiterals.end(),
                [&](const auto& fixed) { return TextOf(text, shape.literals[size_t(fixed.first)]) == fixed.second; });
            if (same) return batch;
        }
    }
    auto batch = std::make_shared<SqlBatch>();
    batch->text = text;
    SqlParser parser(batch->text);
    std::vector<SqlStatementPtr> statements = parser.ParseBatch();
    batch->steps = MakeSteps(statements);
    for (const int literal : parser.FixedLiterals())
        batch->fixedLiterals.emplace_back(literal, TextOf(text, shape.literals[size_t(literal)]).toString());
    // The limit counts keys, not batches. Batches still in use survive the clearing through their
    // shared pointers.
    if (batches_.size() >= MaxBatches) ForgetBatches();
    batches_[shape.key].push_back(batch);
    return batch;
}

void SqlTranslator::Translate(SqlStep& step, SqlBatch& batch) {
    try {
        TranslateStatement(step, batch);
    } catch (...) {
        // The resolver changes the tree in place, so a second attempt would start from a partly
        // changed one.
        batch.isHalfTranslated = true;
        throw;
    }
}

void SqlTranslator::TranslateStatement(SqlStep& step, const SqlBatch& batch) {
    SqlStatement& statement = *step.statement;
    SqlResolver(catalogue_, batch.text).Resolve(statement);
    SqlWriter writer(batch.text);
    // The branches of an IF are steps of their own, so only its condition is written here.
    step.text = statement.kind == SqlStatementKind::If ? writer.Write(*statement.condition) : writer.Write(statement);
    if (statement.kind == SqlStatementKind::Select) step.columns = std::move(statement.select->columns);
    step.translated = true;
    if (statement.kind != SqlStatementKind::Call) step.statement.reset();
}
