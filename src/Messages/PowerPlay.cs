namespace Duzu;

/// <summary>The part of power play in the extended login and in receipts.</summary>
public sealed class PowerPlayLogin
{
    public PowerPlayLoginData powerPlayData = new();
}

public sealed class PowerPlayLoginData
{
    public FreePowerUpPayload? freePowerUp;
}

public sealed class FreePowerUpPayload
{
    /// <summary>The time with free power-ups; null while there is none.</summary>
    public FreePowerUpData? featureData;
    public string version = "";
    /// <summary>How it's told; only for devices that have another version.</summary>
    public FreePowerUpConfigData? config;
}

/// <summary>A time in which power-ups are free.</summary>
public abstract class PowerPlayBaseData
{
    public const string FreePowerUp = "freePowerUp";

    public string type = FreePowerUp;
    /// <summary>Milliseconds left: of it when it runs, else to switch it on.</summary>
    public long timer;
    /// <summary>Whether the free power-up runs.</summary>
    public bool isRewardCollected;
    /// <summary>The price in cash; 0 when it is free.</summary>
    public int cost;
}

public sealed class FreePowerUpData : PowerPlayBaseData
{
    /// <summary>Tells one such time from the next.</summary>
    public long featureGrantTime;
}

/// <summary>How players are told of power play.</summary>
public sealed class FreePowerUpConfigData
{
    public int maxShowCount;
    public string priceCohortName = "";
    public long nonActivatedcoolDown, activatedCoolDown;
    /// <summary>Milliseconds before its end at which the player is reminded.</summary>
    public long lnTimerMs;
    /// <summary>How often players hear of it at the table, in a game and on a day.</summary>
    public int inGameNudgeCount, inDayNudgeCount;
    /// <summary>How often they have to roll, to move and to use power-ups until they hear of it again.</summary>
    public int diceRollCount, pawnMoveCount, powerUpCount;
    public string headerString = "";
    /// <summary>Seconds for which that stays.</summary>
    public float hideInGame;
    /// <summary>The booster that it is, with the option that says how long it lasts.</summary>
    public JSONNode rewards = JSONNode.None;

    public string RewardKey => rewards["boosters"]["reward"][$"{(int)BoosterType.FreePowerUpBooster}"]["key"].Text;
}

public sealed class ActivatePowerPlay
{
    public string type = PowerPlayBaseData.FreePowerUp;
    [Seen] public int? cost;
    /// <summary>What it lasts, in seconds.</summary>
    [Seen] public long? lasts;
}

public sealed class PowerPlayClaimData : GenericReceiptGetResponse
{
    public FreePowerUpClaimResponse? freePowerUp;
}

public sealed class FreePowerUpClaimResponse : PowerPlayBaseData
{
    /// <summary>The grant; without it nothing was switched on.</summary>
    public JSONNode rewardResponse = JSONNode.None;
    /// <summary>What the table is told at which the player sits, so that it counts there at once.</summary>
    public string gameDataHash = "";
}
