/*
 * Registers the popup's view under the number that opens it.
 */
namespace Duzu;

public static partial class POPUPS
{
    public static readonly int EXAMPLE_POPUP = Add("Popups/Lobby/ExamplePopup");
}
