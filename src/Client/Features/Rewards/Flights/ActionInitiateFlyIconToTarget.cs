using System.Numerics;

namespace Duzu;

/// <summary>What the player has earned for an event flies to its card in the lobby, once nothing stands in front of it.</summary>
public sealed class ActionInitiateFlyIconToTarget : LobbyAction
{
    private const int FewestIcons = 5, MostIcons = 9;
    /// <summary>Behind it are those for which the lobby has no room.</summary>
    private const string AllEvents = "all_events";

    /// <param name="Feature">The name of its <see cref="LobbyEntry"/>.</param>
    /// <param name="SpriteName">What flies.</param>
    /// <param name="FlyCount">How many; -1 for a few.</param>
    public sealed record Params(string Feature, string SpriteName, int FlyCount = -1);

    private Params parameters_ = null!;

    public static ActionInitiateFlyIconToTarget Create(Params parameters) => new() { parameters_ = parameters.FlyCount < 0 ? parameters with { FlyCount = Random.Shared.Next(FewestIcons, MostIcons + 1) } : parameters };

    public override void Start()
    {
        if (IsLobbyFree()) base.Start();
        else ActionController.Instance.RunActionOnCondition(this, IsLobbyFree);
    }

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud)
    {
        if (PopupPool.instance?.HUDLayer is not { } layer || (Find(lobby, parameters_.Feature) ?? Find(lobby, AllEvents)) is not { } card) return;
        SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
        CoinFlight.Start(layer, parameters_.SpriteName, Vector2.Zero, card.Frame, parameters_.FlyCount).OnComplete(() => SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON));
    }

    private static LobbyCard? Find(LobbyComponent lobby, string entry) => lobby.Object.GetComponentsInChildren<LobbyCard>().FirstOrDefault(card => card.Entry?.Name == entry);
}
