namespace Duzu;

/// <summary>Coins for whoever can't pay the cheapest table.</summary>
public sealed class BustRecoveryDTO
{
    public bool eligibleForFreeCoinGrant;
}

/// <summary>What newcomers are offered who haven't paid yet.</summary>
public sealed class NewPlayerEarlyRewardGrant
{
    public bool? isFreeCoinGrantAvailable;
    /// <summary>The configuration, only when it has changed.</summary>
    public NewPlayerRewardGrantConfig? config;
}

public sealed class NewPlayerRewardGrantConfig
{
    public string version = "";
    public List<newPlayerEarlyRewardGrantData> adsConfigList = [], freeCoinsConfigList = [];
}

/// <summary>How often something shows itself, and to whom: the first that fits counts.</summary>
public sealed class newPlayerEarlyRewardGrantData
{
    public int session_frequency, life_time_frequency;
    public long free_coin_amount;
    public int max_free_coin_claim_count;
    public JSONNode? clientConditions;
}

public sealed class FreeCoinsLogin
{
    public BustRecoveryDTO? bustRecoveryDTO;
    public NewPlayerEarlyRewardGrant? newPlayerEarlyRewardGrantConfig;
    /// <summary>Whether free coins are there, as receipts say it.</summary>
    public bool? earlyPlayerFreeCoinGrant;
}

[Grants("")]
public sealed class NewPlayerFreeCoinGrantResponse
{
    public long coins;
    [Key("stillEligibleForFreeGrant")] public bool stillEligible;
}

[Grants("")]
public sealed class BustRecoveryGrantResponse
{
    public long coins;
    public BustRecoveryDTO? bustRecoveryDTO;
}
