/*
 * Creates the stage's pointers on first use and steps them with its inputs.
 */
namespace Engine;

public sealed partial class Stage
{
    private Pointers? pointers_;

    public Pointers Pointers => pointers_ ??= new Pointers(this);

    partial void Input() => Pointers.Step(Inputs);
}
