-- What players were given while nobody could show it to them.
CREATE TABLE unseenGrants (id INTEGER PRIMARY KEY AUTOINCREMENT, pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, told TEXT NOT NULL);
CREATE INDEX unseenGrantsByPlayer ON unseenGrants (pid);
