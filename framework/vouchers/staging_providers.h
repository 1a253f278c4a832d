#pragma once

#include "framework/vouchers/quorvan_provider.h"

// Providers that write rows to MUHAGEC, from which the accounting module creates vouchers later.

// For companies without the accounting integration. It cancels the rows of an earlier batch at once.
class TLegacyProvider : public TBaseARProvider {
public:
    explicit TLegacyProvider(const ProviderSetup& setup) : TBaseARProvider(setup, u"MUHAGEC"_s) {}

protected:
    void DoProcessOldRecord(const QString& key) override;
    void DoProcessNewRecord() override;
    void DoProcessLogRecord(const QString& message) override;

private:
    void StageLine(const Enteg_rec& line);
};

// Writes rows with the GUID of their voucher, and with a state that tells the accounting module what to do with the old
// voucher.
class TOfflineARProvider : public TQuorvanARProvider {
public:
    explicit TOfflineARProvider(const ProviderSetup& setup) : TQuorvanARProvider(setup, u"MUHAGEC"_s) {}

protected:
    void DoProcessLogRecord(const QString& message) override;
    void DoReverseOldRecords(const QString& key) override;
    void DoReplaceOldRecords(const QString& key) override;
    void DoWriteAccList() override;

private:
    void WriteLines();
    void WriteStagingRow(Enteg_rec line);

    // These values wait for the next batch and are stored with it, or not at all.
    QString LogSqlStr;
    std::vector<Enteg_rec> OldList;
    QString ARGuid;
};
