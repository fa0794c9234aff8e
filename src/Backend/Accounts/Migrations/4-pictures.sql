-- The last one that a provider has told of a player.
CREATE TABLE accountPictures (
  pid TEXT PRIMARY KEY REFERENCES players ON DELETE CASCADE, provider TEXT NOT NULL, name TEXT NOT NULL UNIQUE, picture BLOB NOT NULL) WITHOUT ROWID;
