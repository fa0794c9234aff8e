-- Friends from elsewhere whom one of the two has left here.
ALTER TABLE acquaintances ADD COLUMN hasParted INTEGER NOT NULL DEFAULT 0;
