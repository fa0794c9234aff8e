namespace Duzu;

public sealed partial class ResponsePayload<T>
{
    /// <summary>What the call has given the player; the game knows of it, and may show it.</summary>
    public DuzuRewards? Granted { get => (DuzuRewards?)Grant; set => Grant = value; }
}
