using System.Numerics;

namespace Duzu;

/// <summary>Coins, and all else that can be won, fly from where they were won to where they are kept.</summary>
public static class CoinFlight
{
    private const int Most = 12;
    private const float RiseTime = .2f, FlightTime = .6f, Between = .03f, Spread = 190, Bulge = 240;

    /// <summary>Awaited, it goes on when the first one has arrived, which is when a counter starts.</summary>
    /// <param name="layer">Above everything they pass.</param>
    /// <param name="art">What flies.</param>
    /// <param name="from">In the world.</param>
    /// <param name="to">The picture of the purse; each coin makes it jump.</param>
    /// <param name="amount">Few coins look like few.</param>
    /// <param name="size">Of each.</param>
    public static Tween Start(SceneObject layer, string art, Vector2 from, Frame to, long amount, float size = 76)
    {
        Sparkle(layer, from, null);
        var flights = Enumerable.Range(0, (int)Math.Clamp(amount, 1, Most)).Select(Fly).ToArray();
        return flights[0];

        Tween Fly(int i)
        {
            var coin = new SceneObject("Coin", layer);
            coin.AddComponent<Picture>().Art = art;
            coin.Frame.Size = new(size, size);
            coin.Frame.Position = from;
            coin.Frame.Scale = default;
            // Around the place in a circle, so that each is seen, and on by a way of its own.
            var side = new Vector2(MathF.Cos(i * 2.4f), MathF.Sin(i * 2.4f));
            var start = from + side * Spread * (.4f + .6f * i / Most);
            return new Sequence()
                .Append(coin.Frame.Scale(1.2f, RiseTime).Ease(Ease.OutBack)).Join(coin.Frame.Move(start, RiseTime).Ease(Ease.OutQuad))
                .Append(Tween.Number(0f, 1f, FlightTime, way =>
                {
                    // The purse may stand elsewhere by now.
                    var end = to.Object.Exists() ? to.Position : coin.Frame.Position;
                    var bend = Vector2.Lerp(start, end, .35f) + side * Bulge;
                    coin.Frame.Position = Vector2.Lerp(Vector2.Lerp(start, bend, way), Vector2.Lerp(bend, end, way), way);
                    coin.Frame.Scale = new(1.2f - .2f * way);
                }).Ease(Ease.InQuad))
                .Append(() =>
                {
                    coin.Destroy();
                    if (!to.Object.Exists()) return;
                    Utils.PunchScale(to.Object, .25f, .2f);
                    Sparkle(layer, to.Position, 3);
                }).Delay(i * Between).Target(coin).CompleteWhenStopped();
        }
    }

    private static void Sparkle(SceneObject layer, Vector2 place, int? count)
    {
        var sparks = Views.Create("Widgets/Sparks", layer).GetComponent<ParticleEmitter>()!;
        sparks.Frame.Position = place;
        sparks.Finished += sparks.Object.Destroy;
        sparks.Burst(count);
    }
}
