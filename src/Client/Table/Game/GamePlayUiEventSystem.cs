namespace Duzu;

/// <summary>Moments of a match that widgets of features follow.</summary>
public enum GamePlayUiEvent
{
    GameStart = 0,
    DiceRoll = 1,
    PawnMove = 2,
    GameReset = 3,
    GameEndResultScreen = 4,
    GameReconnect = 5,
}

public sealed class GamePlayUiEventSystem
{
    public static readonly GamePlayUiEventSystem Instance = new();

    private readonly Dictionary<GamePlayUiEvent, List<Action>> _subscribers = [];

    public void Register(GamePlayUiEvent eventType, Action handler)
    {
        if (!_subscribers.TryGetValue(eventType, out var handlers)) _subscribers[eventType] = handlers = [];
        if (!handlers.Contains(handler)) handlers.Add(handler);
    }

    public void Unregister(GamePlayUiEvent eventType, Action handler) => _subscribers.GetValueOrDefault(eventType)?.Remove(handler);

    public void Dispatch(GamePlayUiEvent eventType)
    {
        // Who is told may leave.
        foreach (var handler in _subscribers.GetValueOrDefault(eventType)?.ToArray() ?? []) Log.Guard(handler);
    }
}
