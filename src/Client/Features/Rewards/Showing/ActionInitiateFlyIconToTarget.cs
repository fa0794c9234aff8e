using System.Numerics;

namespace Duzu;

/// <summary>What the player has earned for an event flies to its card in the lobby.</summary>
public sealed class ActionInitiateFlyIconToTarget : LobbyAction
{
    private const int FewestIcons = 5, MostIcons = 9;
    /// <summary>Behind it are those for which the lobby has no room.</summary>
    private const string AllEvents = "all_events";

    private string m_feature = "", m_spriteName = "";

    /// <param name="entry">The name of its <see cref="LobbyEntry"/>.</param>
    /// <param name="art">What flies.</param>
    public static ActionInitiateFlyIconToTarget Create(string entry, string art) => new() { m_feature = entry, m_spriteName = art };

    protected override void Start(LobbyComponent lobby, LobbyHudComponent hud)
    {
        if (PopupPool.instance?.HUDLayer is not { } layer || (Find(lobby, m_feature) ?? Find(lobby, AllEvents)) is not { } card) return;
        SoundManager.Instance.PlaySound(SOUNDS.COINWOOSH, SOUNDPOOL.COMMON);
        CoinFlight.Start(layer, m_spriteName, Vector2.Zero, card.Frame, Random.Shared.Next(FewestIcons, MostIcons + 1)).OnComplete(() => SoundManager.Instance.PlaySound(SOUNDS.COINADD, SOUNDPOOL.COMMON));
    }

    private static LobbyCard? Find(LobbyComponent lobby, string entry) => lobby.Object.GetComponentsInChildren<LobbyCard>().FirstOrDefault(card => card.Entry?.Name == entry);
}
