namespace Duzu;

public static partial class ConstantsDuzu
{
    public const bool DEFAULT_REROLL_ENABLE_PREFERNCE = true;
    /// <summary>Seconds for which a tip is shown, unless its caller wants another time.</summary>
    public const float ToolTipDefaultDuration = 3;
    public static readonly object kWaitForOneSec = Wait.Seconds(1);
    public static readonly object kWaitForHalfSec = Wait.Seconds(.5f);
}
