-- Who know each other elsewhere, both ways.
CREATE TABLE acquaintances (
  pid TEXT NOT NULL REFERENCES players ON DELETE CASCADE, other TEXT NOT NULL REFERENCES players ON DELETE CASCADE, PRIMARY KEY (pid, other)) WITHOUT ROWID;
CREATE INDEX acquaintancesByOther ON acquaintances (other);
