namespace Duzu;

/// <summary>Whether the player gets free coins because they can't pay for the cheapest table.</summary>
public sealed class BustRecoveryDTO
{
    public bool eligibleForFreeCoinGrant;
}

/// <summary>Free coins and clips for newcomers who haven't paid yet.</summary>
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

/// <summary>
/// How often an offer of free coins or of clips shows itself, and to whom. Of several offers the first that fits the player counts.
/// </summary>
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
    /// <summary>Whether a newcomer can take free coins; receipts say it, too.</summary>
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
