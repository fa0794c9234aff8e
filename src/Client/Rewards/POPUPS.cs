namespace Duzu;

public static partial class POPUPS
{
    public static readonly int SEQUENTIAL_GRANT_POPUP = Add("Popups/Lobby/SequentialGrantLayer");
}
