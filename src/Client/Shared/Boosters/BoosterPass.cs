namespace Duzu;

/// <summary>The pass that brings boosters which aren't sold by themselves: a row of its feature.</summary>
/// <param name="IsSold">Whether it can be had now.</param>
/// <param name="Show">Opens the pass where it brings this booster, and offers the pass to players who lack it.</param>
public sealed record BoosterPass(Func<bool> IsSold, Action<BoosterType> Show)
{
    private static readonly BoosterPass? pass_ = FeatureList.Rows<BoosterPass>().FirstOrDefault();

    internal static bool CanBuy => pass_?.IsSold() == true;
    internal static void Open(BoosterType type) => pass_?.Show(type);
}
