-- An account that has been linked once stays known: it brings its reward only the first time.
CREATE TABLE identities (
  provider TEXT NOT NULL, subject TEXT NOT NULL, pid TEXT REFERENCES players ON DELETE SET NULL,
  PRIMARY KEY (provider, subject), UNIQUE (pid, provider)) WITHOUT ROWID;
