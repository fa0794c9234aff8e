using System.Numerics;

namespace Duzu;

/// <summary>Lets what the player has earned for an event fly to its card in the lobby, once nothing stands in front of it.</summary>
public sealed class ActionInitiateFlyIconToTarget : LobbyAction
{
    private const int FewestIcons = 5, MostIcons = 9;
    private const float Spread = 65, BaseSpeed = 1.1f;
    /// <summary>The entry behind which events are that have no card in the lobby.</summary>
    private const string AllEvents = "all_events";

    /// <param name="Feature">The name of its <see cref="LobbyEntry"/>.</param>
    /// <param name="SpriteName">What flies.</param>
    /// <param name="FlyCount">How many; -1 for a few.</param>
    public sealed record Params(string Feature, string SpriteName, int FlyCount = -1);

    private Params parameters_ = null!;

    public static ActionInitiateFlyIconToTarget Create(Params parameters) => new() { parameters_ = parameters };

    public override void Start()
    {
        if (IsLobbyFree()) base.Start();
        else ActionController.Instance.RunActionOnCondition(this, IsLobbyFree);
    }

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud)
    {
        if (Find(lobby, parameters_.Feature) is { } own) Fly(parameters_.SpriteName, Vector2.Zero, own.Frame, parameters_.FlyCount);
        else if (Find(lobby, AllEvents) is { } all)
        {
            Fly(parameters_.SpriteName, Vector2.Zero, all.Frame, parameters_.FlyCount);
            if (LobbyEntries.Listed.Find(entry => entry.Name == parameters_.Feature) is { } behind) behind.TrailSprite = parameters_.SpriteName;
        }
    }

    /// <param name="from">In the world.</param>
    /// <param name="to">The card.</param>
    /// <param name="flyCount">-1 for a few.</param>
    internal static void Fly(string spriteName, Vector2 from, Frame to, int flyCount = -1)
    {
        if (PopupPool.instance?.HUDLayer is not { } layer) return;
        SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
        var flight = new Flight(flyCount < 0 ? Random.Shared.Next(FewestIcons, MostIcons + 1) : flyCount, Spread, BaseSpeed);
        CoinFlight.Start(layer, spriteName, from, to, flight).OnComplete(() => SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON));
    }

    private static LobbyCard? Find(LobbyComponent lobby, string entry) =>
        lobby.Object.GetComponentsInChildren<LobbyCard>().FirstOrDefault(card => card.Entry?.Name == entry);
}
