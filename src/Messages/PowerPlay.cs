namespace Duzu;

/// <summary>A time in which power-ups are free.</summary>
public sealed class FreePowerUpData
{
    /// <summary>Milliseconds left: of it when it runs, else to switch it on; 0 until there is the next one.</summary>
    public long timer;
    /// <summary>It runs.</summary>
    public bool isRewardCollected;
    /// <summary>In cash; 0 when it is free.</summary>
    public int cost;
    /// <summary>What it lasts.</summary>
    public int minutes;

    /// <summary>At the table players hear of it so often in a game and on a day ...</summary>
    public int inGameNudgeCount, inDayNudgeCount;
    /// <summary>... once they have thrown and used power-ups so often in that game.</summary>
    public int diceRollCount, powerUpCount;
}
