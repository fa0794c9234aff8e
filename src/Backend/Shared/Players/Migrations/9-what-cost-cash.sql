-- Each login asks what power-ups have cost lately.
CREATE INDEX ledgerOfCash ON ledger (pid, at) WHERE cash < 0;
