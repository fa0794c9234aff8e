-- The last that is known of a player's own.
CREATE TABLE playerPictures (
  pid TEXT PRIMARY KEY REFERENCES players ON DELETE CASCADE, source TEXT NOT NULL, name TEXT NOT NULL UNIQUE, picture BLOB NOT NULL) WITHOUT ROWID;
