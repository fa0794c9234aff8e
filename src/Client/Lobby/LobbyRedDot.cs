namespace Duzu;

public enum LobbyRedDotTypes { None = 0, EventHubRedDot = 1 }

/// <summary>Lets a part of the lobby say that there is something new without knowing who shows it.</summary>
public sealed class LobbyRedDot
{
    private readonly Dictionary<LobbyRedDotTypes, Action?> redDotActions_ = [];

    public void RegisterForRedDotType(LobbyRedDotTypes type, Action action) => redDotActions_[type] = redDotActions_.GetValueOrDefault(type) + action;
    public void UnregisterForRedDotType(LobbyRedDotTypes type, Action action) => redDotActions_[type] = redDotActions_.GetValueOrDefault(type) - action;

    public void AddRedDot(LobbyRedDotTypes type)
    {
        Log.Tell(redDotActions_.GetValueOrDefault(type));
    }
}
