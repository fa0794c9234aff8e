namespace Duzu;

// What a player has of power-ups in a match, and what the next one costs.
public partial class GamePlayer
{
    /// <summary>Told, with the player's id, when the number or the price of a player's power-ups has changed.</summary>
    public static News<string> OnPowerupStateChanged { get; } = new();
    /// <summary>Told when somebody has rolled with a power-up, with its id. For a re-roll the id is empty.</summary>
    public static News<GamePlayer, string> PowerupUsed { get; } = new();

    /// <summary>The power-ups on offer, each with the level that unlocks it.</summary>
    public Dictionary<string, string>? PowerUps { get; private set; }
    /// <summary>Whether the player has used a power-up in this match.</summary>
    public bool IsPowerupUsed { get; private set; }
    public int PowerupCount { get; private set; }
    public int PowerupPrice { get; private set; }
    public bool CanPayPowerup => Cash >= PowerupPrice;
    /// <summary>The price of the power-up after the next one.</summary>
    public int NextPowerupPrice { get; private set; }
    /// <summary>Whether the first power-up in this match is a present.</summary>
    public bool freePowerupPerkClaimed { get; private set; }

    /// <param name="value">How many are left.</param>
    /// <param name="source">The reason for the change, for statistics.</param>
    public void SetPowerupCount(int value, string source)
    {
        CountPowerupChange("powerup_count_change", PowerupCount, value, source);
        PowerupCount = value;
    }

    public void SetPowerupPrice(int value, string source)
    {
        CountPowerupChange("powerup_price_change", PowerupPrice, value, source);
        PowerupPrice = value;
    }

    private void CountPowerupChange(string kingdom, int before, int now, string source)
    {
        if (now != before) TW.StatsController.CountV2("debug", now, kingdom, source, $"{before}", Pid);
    }

    /// <summary>How often the table was asked to look at the purse, and hasn't answered yet.</summary>
    private int questions_;
    private (long Coins, long Cash) askedFor_;

    /// <summary>The purse at which the table was last asked to look; null once it has answered.</summary>
    internal (long Coins, long Cash)? AskedFor => questions_ > 0 ? askedFor_ : null;
    internal void OnAskedFor((long Coins, long Cash) purse) => (questions_, askedFor_) = (questions_ + 1, purse);

    private void ReadPowerups(PlayerInfo record, string source)
    {
        questions_ = 0;
        PowerUps = record.Powerups ?? PowerUps;
        IsPowerupUsed = false;
        // The start of a game needn't repeat what the join has said.
        freePowerupPerkClaimed = record.freePowerupPerkClaimed ?? freePowerupPerkClaimed;
        if (record.Boosters != null) BoosterRoomData = record.BoosterRoomData;
        SetPowerupCount(record.powerupCount, source);
        SetPowerupPrice(record.powerupPrice, source);
        NextPowerupPrice = record.NextPowerupPrice;
    }

    /// <param name="powerupId">The power-up of the roll; "0" and nothing are plain rolls.</param>
    /// <param name="isReroll">Whether the roll was taken back for another one.</param>
    /// <param name="cash">The cash that the player has left; null when the server doesn't say.</param>
    private bool UsePowerup(string powerupId, bool isReroll, int count, int price, int? cash, int nextPrice)
    {
        if (!isReroll && PowerUps?.ContainsKey(powerupId) != true) return false;
        onPowerupUsed(powerupId, count, price, cash, nextPrice);
        PowerupUsed.Tell(this, isReroll ? "" : powerupId);
        return true;
    }

    private void onPowerupUsed(string powerupId, int newPowerupCount, int newPowerupPrice, int? newCurrency, int newNextPowerupPrice)
    {
        IsPowerupUsed = true;
        var before = Cash;
        if (newPowerupCount >= 0) SetPowerupCount(newPowerupCount, "on_powerup_used");
        Cash = newCurrency ?? Cash - (PowerupController.Instance.getController(powerupId).CanDeductCurrecyOnPowerupUse(powerupId) ? PowerupPrice : 0);
        if (this == GameController.NullableInstance?.GetMyPlayer()) StoreController.Instance.AddPurrCashSpent(before - Cash);
        if (newPowerupPrice >= 0) SetPowerupPrice(newPowerupPrice, "on_powerup_used");
        if (newNextPowerupPrice >= 0) NextPowerupPrice = newNextPowerupPrice;
        NotifyPowerupStateChanged();
    }

    public void NotifyPowerupStateChanged() => OnPowerupStateChanged.Tell(Pid);

    /// <summary>The cash that was taken here for two dice, before the server takes it; 0 as soon as the server has told what the player has.</summary>
    private int paidAhead_;

    /// <summary>Subtracts the price of two dice, which are paid as soon as they're asked for.</summary>
    public void PayAhead()
    {
        Cash -= PowerupPrice;
        paidAhead_ = PowerupPrice;
        StoreController.Instance.AddPurrCashSpent(PowerupPrice);
        SetPowerupCount(Math.Max(0, PowerupCount - 1), "client_fake_deduct");
        NotifyPowerupStateChanged();
    }

    /// <summary>Gives the price of two dice back: the computer had rolled already when the server was asked for them, and nothing was bought.</summary>
    private void TakeBackPaidAhead()
    {
        if (paidAhead_ == 0) return;
        Cash += paidAhead_;
        NotifyPowerupStateChanged();
    }

    /// <summary>Stores the number and the price of the power-ups that are left, since two dice are paid for before one is rolled.</summary>
    public void TakePrices(OfferedDice dice) =>
        onPowerupUsed(Powers.MULTIROLL1.Id(), dice.PowerupCount, dice.PowerupPrice, (int)dice.Cash, dice.NextPowerupPrice);

    /// <summary>Stores what the player has after a purchase or a reward during the game, and what power-ups cost now.</summary>
    public void UpdateFeatureActive(ActFeaturePacket packet)
    {
        questions_ = Math.Max(0, questions_ - 1);
        (Coins, Cash, NextPowerupPrice) = (packet.AmountInHand, (int)packet.Gems, packet.NextPowerUpPrice);
        SetPowerupPrice(packet.PowerUpPrice, "update_feature_active");
        NotifyPowerupStateChanged();
    }

    /// <summary>Stores how many power-ups the server says the player has, and what they cost; -1 for nothing new.</summary>
    internal void SyncPowerupGrant(int count, int price, int nextPrice)
    {
        var isNew = count >= 0 && count != PowerupCount || price >= 0 && price != PowerupPrice;
        if (!isNew) return;
        if (count >= 0) SetPowerupCount(count, "sync_powerup_grant");
        if (price < 0) return;
        SetPowerupPrice(price, "sync_powerup_grant");
        NextPowerupPrice = nextPrice;
    }
}
