using System.Numerics;

namespace Duzu;

/// <summary>How things fly from where they are won to where they are kept.</summary>
/// <param name="flyCount">How many.</param>
/// <param name="spread">How far they first scatter from their place, to each side.</param>
/// <param name="duration">Seconds of the flight after that; without a <paramref name="delayPerFly"/> they leave together, and the last takes half as long
/// again.</param>
/// <param name="delayPerFly">Seconds until the next one leaves.</param>
public sealed record Flight(int flyCount, float spread, float duration, float delayPerFly = 0)
{
    private const float PerIcon = 6.67f, Widest = 250;
    private const int Most = 12;

    /// <summary>A flight of coins for an amount: one for each coin, and twelve at most.</summary>
    internal static Flight Of(long amount) => new((int)Math.Clamp(amount, 1, Most), 146, .6f, .03f);
    /// <summary>A flight in which all pictures leave together. The more there are, the wider they scatter first.</summary>
    internal static Flight Burst(int flyCount) => new(flyCount, flyCount == 1 ? 0 : Math.Min(flyCount * PerIcon, Widest), .75f);

    internal float ScatterTime => duration / 4;
    internal float TimeOf(int i) => delayPerFly > 0 ? duration : duration * (1 + .5f * i / flyCount);
    /// <summary>Whether a coin shines as it arrives. When there are many, only some of them do.</summary>
    internal bool Shines(int i) => i % (1 + flyCount / (Most + 1)) == 0;
}

/// <summary>Coins, and all else that can be won, fly from where they were won to where they are kept.</summary>
public static class CoinFlight
{
    private const float Bend = 1.26f, Corner = 1.3f;

    /// <inheritdoc cref="Start(SceneObject, string, Vector2, Frame, Flight, float, Action{int})"/>
    /// <param name="amount">How much was won: few coins look like few.</param>
    public static Tween Start(SceneObject layer, string art, Vector2 from, Frame to, long amount, float size = 76) =>
        Start(layer, art, from, to, Flight.Of(amount), size);

    /// <summary>
    /// Lets pictures fly from one place to another. The returned tween ends when the first picture has arrived, which is when a counter starts.
    /// </summary>
    /// <param name="layer">The layer in which they fly, above everything they pass.</param>
    /// <param name="art">The picture that flies.</param>
    /// <param name="from">Where they start, in the world.</param>
    /// <param name="to">The picture of the purse; each coin makes it jump.</param>
    /// <param name="size">The size of each picture.</param>
    /// <param name="arrived">Called as each arrives, with its number from 0.</param>
    public static Tween Start(SceneObject layer, string art, Vector2 from, Frame to, Flight flight, float size = 76, Action<int>? arrived = null)
    {
        Sparkle(layer, from, null);
        var flights = Enumerable.Range(0, flight.flyCount).Select(Fly).ToArray();
        return flights[0];

        Tween Fly(int i)
        {
            var coin = new SceneObject("Coin", layer);
            var picture = coin.AddComponent<Picture>();
            // Nobody has to wait until it's out of the way.
            (picture.Art, picture.CatchesPointer) = (art, false);
            coin.Frame.Size = new(size, size);
            coin.Frame.Position = from;
            coin.Frame.Scale = default;
            // Around the place like the seeds of a sunflower, so that each is seen, and on by a way of its own.
            var side = new Vector2(MathF.Cos(i * 2.4f), MathF.Sin(i * 2.4f)) * flight.spread * Corner * MathF.Sqrt((i + .5f) / flight.flyCount);
            var start = from + side;
            return new Sequence()
                .Append(coin.Frame.Scale(1.2f, flight.ScatterTime).Ease(Ease.OutBack)).Join(coin.Frame.Move(start, flight.ScatterTime).Ease(Ease.OutQuad))
                .Append(Tween.Number(0f, 1f, flight.TimeOf(i), way =>
                {
                    // The purse may stand elsewhere by now.
                    var end = to.Object.Exists() ? to.Position : coin.Frame.Position;
                    var bend = Vector2.Lerp(start, end, .35f) + side * Bend;
                    coin.Frame.Position = Vector2.Lerp(Vector2.Lerp(start, bend, way), Vector2.Lerp(bend, end, way), way);
                    coin.Frame.Scale = new(1.2f - .2f * way);
                }).Ease(Ease.InBack).Delay(i * flight.delayPerFly))
                .Append(() =>
                {
                    coin.Destroy();
                    arrived?.Invoke(i);
                    if (!to.Object.Exists() || !flight.Shines(i)) return;
                    Utils.PunchScale(to.Object, .25f, .2f);
                    Sparkle(layer, to.Position, 3);
                }).Target(coin).CompleteWhenStopped();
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
