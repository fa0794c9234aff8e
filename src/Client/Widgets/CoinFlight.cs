using System.Numerics;

namespace Duzu;

/// <summary>Coins that fly from where they were won to where they are kept.</summary>
public static class CoinFlight
{
    private const int Most = 12;
    private const float FlightTime = .6f, Between = .03f, Size = 76, Spread = 70;

    /// <param name="layer">Above everything they pass.</param>
    /// <param name="art">What flies.</param>
    /// <param name="from">In the world.</param>
    /// <param name="to">In the world.</param>
    /// <param name="amount">Few coins look like few.</param>
    /// <param name="onFirst">The first one has arrived: the counter starts.</param>
    public static void Start(SceneObject layer, string art, Vector2 from, Vector2 to, long amount, Action onFirst)
    {
        var count = (int)Math.Clamp(amount, 1, Most);
        for (var i = 0; i < count; i++)
        {
            var coin = new SceneObject("Coin", layer);
            coin.AddComponent<Picture>().Art = art;
            coin.Frame.Size = new(Size, Size);
            coin.Frame.Position = from;
            coin.Frame.Scale = default;
            // Around the place in a circle, so that each is seen.
            var side = new Vector2(MathF.Cos(i * 2.4f), MathF.Sin(i * 2.4f)) * Spread;
            var isFirst = i == 0;
            new Sequence()
                .Append(coin.Frame.Scale(1, .15f).Ease(Ease.OutBack)).Join(coin.Frame.Move(from + side, .15f).Ease(Ease.OutQuad))
                .Append(coin.Frame.Move(to, FlightTime).Ease(Ease.InQuad))
                .Append(() =>
                {
                    coin.Destroy();
                    if (isFirst) onFirst();
                }).Delay(i * Between).Target(coin).CompleteWhenStopped();
        }
    }
}
