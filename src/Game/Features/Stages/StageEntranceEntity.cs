namespace Vantry.Game;

/// <summary>Shows on the entrance to the stages which of its keys have been handed in.</summary>
public sealed class StageEntranceEntity : Behaviour
{
    public void OnInit() { }
}
