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
    /// <summary>How players are told of power play; null when the device has this version.</summary>
    public FreePowerUpConfigData? config;
}

/// <summary>A time in which power-ups are free.</summary>
public abstract class PowerPlayBaseData
{
    public const string FreePowerUp = "freePowerUp";

    public string type = FreePowerUp;
    /// <summary>Milliseconds until power play ends or, while it's off, until it can't be switched on any more.</summary>
    public long timer;
    /// <summary>Whether power play is on.</summary>
    public bool isRewardCollected;
    /// <summary>The price in cash; 0 when it is free.</summary>
    public int cost;
}

public sealed class FreePowerUpData : PowerPlayBaseData
{
    /// <summary>The day of this power play, which tells it from the next one.</summary>
    public long featureGrantTime;
}

/// <summary>How players are told of power play.</summary>
public sealed class FreePowerUpConfigData
{
    public int maxShowCount;
    public string priceCohortName = "";
    public long nonActivatedcoolDown, activatedCoolDown;
    /// <summary>How many milliseconds before the end of power play the player is reminded.</summary>
    public long lnTimerMs;
    /// <summary>How often players at the table are told of power play, in a game and on a day.</summary>
    public int inGameNudgeCount, inDayNudgeCount;
    /// <summary>How many rolls, moves and power-ups of the player lie between two hints at power play.</summary>
    public int diceRollCount, pawnMoveCount, powerUpCount;
    public string headerString = "";
    /// <summary>For how many seconds a hint at power play stays.</summary>
    public float hideInGame;
    /// <summary>Power play as a booster, with the option that says how long it lasts.</summary>
    public JSONNode rewards = JSONNode.None;

    public string RewardKey => rewards["boosters"]["reward"][$"{(int)BoosterType.FreePowerUpBooster}"]["key"].Text;
}

public sealed class ActivatePowerPlay
{
    public string type = PowerPlayBaseData.FreePowerUp;
    [Seen] public int? cost;
    /// <summary>How many seconds power play lasts, as the player saw it.</summary>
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
    /// <summary>Confirms power play to the table at which the player sits, so that it counts there at once.</summary>
    public string gameDataHash = "";
}
