-- Their stakes are no longer those of new accounts.
UPDATE players SET games = json_set(games, '$.hasPaid', json('true')) WHERE pid IN (SELECT pid FROM orders);
