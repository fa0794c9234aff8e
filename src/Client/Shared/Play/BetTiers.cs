namespace Duzu;

/// <summary>What the start popup proposes: a bet like the last one, the highest that the player can afford, or one above that.</summary>
internal enum FirstBet { Usual, Highest, AboveHighest }

/// <summary>The bets that a rule and kind of table offer to a player, and which of them is proposed.</summary>
internal readonly struct BetTiers(UserModel? user, RuleType rule, GameType gameType)
{
    private readonly BetConfiguration? tiers_ = user?.BetConfigs.GetValueOrDefault($"{(int)rule}_{(int)gameType}");

    public bool Exist => tiers_ is { BetAmount.Count: > 0 };
    public int Last => (tiers_?.BetAmount.Count ?? 0) - 1;
    private static long Coins => UserController.Instance.Purse.Owned.Coins;

    public long Bet(int tier) => tier >= 0 && tier <= Last ? tiers_!.BetAmount[tier] : 0;
    public long Prize(int tier) => tier >= 0 && tier <= Last ? (long)(tiers_!.RewardMultiplier[tier] * Bet(tier)) : 0;
    /// <summary>What second place wins; 0 when the bets were stored before servers told it.</summary>
    public long SecondPrize(int tier) => (long)Math.Round((tiers_?.SecondMultiplier.ElementAtOrDefault(tier) ?? 0) * Bet(tier));
    /// <summary>The prizes that the player was shown for a bet, which go to the server with the join. Empty for a bet that isn't offered.</summary>
    public ReadPrize Read(long bet)
    {
        // Rounded as the server sent it: a float that becomes a double has further digits, which the server doesn't know.
        static double Told(float multiple) => (double)(decimal)multiple;
        return tiers_?.BetAmount.IndexOf(bet) is not (>= 0 and var tier) ? new() : new()
        {
            first = Told(tiers_.RewardMultiplier[tier]), second = tiers_.SecondMultiplier.ElementAtOrDefault(tier) is > 0 and var second ? Told(second) : null,
        };
    }

    public int ForMinimum(long bet) => tiers_?.GetPreferredIndexForMinimumBet(bet) ?? -1;

    /// <summary>Whether a tier can be played now: some are only open for a while.</summary>
    public bool IsBetBucketAvailable(int tier)
    {
        if (tier < 0 || tier > Last) return false;
        return tiers_!.StartTimer[tier] < 1 || tiers_.StartTimer[tier] < Utils.SecondsNow() && Utils.SecondsNow() < tiers_.EndTimer[tier];
    }

    /// <summary>The tiers that can be reached from the given one without passing a closed tier.</summary>
    public List<int> BuildReachableBetIndices(int tier)
    {
        if (!Exist) return [];
        var (from, to) = (tier, tier);
        while (IsBetBucketAvailable(tier) && IsBetBucketAvailable(from - 1)) from--;
        while (IsBetBucketAvailable(tier) && IsBetBucketAvailable(to + 1)) to++;
        return [.. Enumerable.Range(from, to - from + 1)];
    }

    public int FindLast(Func<long, bool> fits)
    {
        for (var tier = Last; tier >= 0; tier--)
            if (fits(Bet(tier))) return tier;
        return -1;
    }

    /// <summary>The highest tier that the player can afford; 0 when there is none.</summary>
    public int GetMaxBetIndex()
    {
        var coins = Coins;
        return LastOpen(FindLast(bet => bet <= coins));
    }

    /// <summary>The nearest lower tier that is open: a bet that can't be played now isn't proposed.</summary>
    private int LastOpen(int tier)
    {
        while (tier > 0 && !IsBetBucketAvailable(tier)) tier--;
        return Math.Max(0, tier);
    }

    /// <summary>The tier to propose when it may lie a few tiers above what the player can afford.</summary>
    private int ProcessMaxPossiblePlusNBetVariant(int extra)
    {
        var coins = Coins;
        return Math.Min(Math.Max(0, Last), FindLast(bet => bet <= coins) is var affordable and >= 0 ? affordable + extra : extra);
    }

    /// <summary>The tier that the start popup proposes.</summary>
    /// <param name="remembered">The bet that this screen showed last; 0 for none.</param>
    /// <param name="lastShown">The bet that was shown last since the popup was made; -1 for none.</param>
    /// <param name="choice">Which kind of proposal it is.</param>
    public int First(long remembered, long lastShown, out FirstBet choice)
    {
        choice = FirstBet.Usual;
        var isRich = Coins > (user?.MaxBetThreshold ?? 0);
        var (coins, maxV2) = (Coins, ExperimentController.Variant(ExperimentNames.DUZU_BET_MAX_V2));
        if (ExperimentController.Variant(ExperimentNames.DUZU_MAX_BET_V3) < 2)
        {
            if (maxV2 == 3 && !isRich) return LastOpen(FindLast(bet => bet <= coins && (lastShown == -1 || bet <= lastShown)));
            if (maxV2 != 2 || isRich) return LastOpen(ProcessOnCachedBetSelection(remembered));
        }
        var plus = MaxPlusNBetController.Instance;
        var goesHigher = ExperimentController.Variant(ExperimentNames.DUZU_MAX_PLUS_N) >= 2 && plus.betExceedCount >= 1 && !inCooldown(plus.cooldown);
        choice = goesHigher ? FirstBet.AboveHighest : FirstBet.Highest;
        return goesHigher ? LastOpen(ProcessMaxPossiblePlusNBetVariant(plus.betExceedCount)) : GetMaxBetIndex();
    }

    public int First(long remembered) => First(remembered, -1, out _);

    private int ProcessOnCachedBetSelection(long remembered)
    {
        if (remembered == 0 || gameType == GameType.TYPE_PRIVATE) return 0;
        var coins = Coins;
        return ExperimentController.Variant(ExperimentNames.DUZU_GAME_JOIN_REVAMP) switch
        {
            // All others begin with the lowest bet.
            3 or 5 => Math.Max(0, FindLast(bet => bet <= remembered && bet <= coins)),
            _ => 0,
        };
    }

    /// <summary>Whether it's too soon to propose a bet above what the player can afford, which is done once in so many games.</summary>
    private static bool inCooldown(int games) => games == 0 || DuzuCache.nPlusBucketCooldown % (games + 1) != 0;
}
