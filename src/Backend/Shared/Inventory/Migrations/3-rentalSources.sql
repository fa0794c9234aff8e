-- How the player has come to it. What has gone back stays for some days: players are told of it.
ALTER TABLE rentals ADD COLUMN source TEXT NOT NULL DEFAULT 'Store';
