using Engine;

namespace Duzu;

/// <summary>The wheel that everybody turns for nothing each day, and the one whose turns are won or bought.</summary>
public enum SpinnerType { normalSpinner = 0, goldSpinner = 1 }

/// <summary>A field of a wheel.</summary>
public sealed class WheelReward
{
    public JSONNode reward = JSONNode.None;
    /// <summary>Of a hundred turns so many end here.</summary>
    public double chance;
}

/// <summary>A wheel as it stands for the player.</summary>
public sealed class LuckySpinner
{
    /// <summary>The first lies on top, the others follow clockwise.</summary>
    public WheelReward[] fields = [];
    /// <summary>The player has so many, beside the free one.</summary>
    public int turns;
    /// <summary>Won, and not yet collected.</summary>
    public JSONNode won = JSONNode.None;
}

public sealed class LuckySpinnerUserData
{
    /// <summary>0 until the server has told.</summary>
    public int levelToUnlock;
    public LuckySpinner normalSpinner = new(), goldSpinner = new();
    /// <summary>Milliseconds until the free turn is there again; 0 when it is.</summary>
    public long spinnerTimer;
    /// <summary>So many online games bring another turn before that, and so many have been played.</summary>
    public int taskCount, taskProgress;
    /// <summary>Sells a golden turn, in dollars; so many are left, and the next one after so many milliseconds.</summary>
    public string pkgId = "";
    public double price;
    public int goldSpinnerPurchaseLeft;
    public long spinnerTimerLeftForGold;

    public LuckySpinner Of(SpinnerType type) => type == SpinnerType.goldSpinner ? goldSpinner : normalSpinner;
}

/// <summary>Turns a wheel, or collects what was won on it.</summary>
public sealed class UseSpinner
{
    public SpinnerType spinnerType;
}

public sealed class LuckySpinnerResponse
{
    /// <summary>Where the wheel stops.</summary>
    public int spinWinIndex;
    public LuckySpinnerUserData luckySpinnerUserData = new();
}
