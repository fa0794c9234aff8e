namespace Duzu;

public sealed partial class ResponsePayload<T>
{
    /// <summary>What the call has granted the player. Features have been told already; the caller may show it.</summary>
    public DuzuRewards? Granted { get => (DuzuRewards?)Grant; set => Grant = value; }
}
