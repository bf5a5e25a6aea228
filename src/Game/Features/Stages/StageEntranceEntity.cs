namespace Vantry.Game;

/// <summary>The painted door to the stages on the island. Keys that were handed in stay in it, and it shines when all are there.</summary>
public sealed class StageEntranceEntity : Behaviour
{
    private const float c_RefreshDelaySeconds = 1.5f;

    // The places of the keyholes in the picture, and the middle of the door.
    private static readonly Vector3[] s_Keyholes = [new(-1.35f, 1.7f, 0), new(-0.45f, 2.05f, 0), new(0.45f, 2.05f, 0), new(1.35f, 1.7f, 0)];
    private static readonly Vector3 s_Middle = new(0, 3, 0);

    private readonly Node m_Keys = new("Keys");

    protected override void OnAttach()
    {
        Node.Find("AnimTarget")!.Add(m_Keys);
        Node.Scope.Subscribe<GetStageKeyEventArgs>(_ => Node.Scope.Delay(c_RefreshDelaySeconds, RefreshStageEntrance));
    }

    public void OnInit() => RefreshStageEntrance();

    private void RefreshStageEntrance()
    {
        m_Keys.DestroyChildren();
        for (int i = 0; i < StageRules.Keys.Length; i++)
        {
            if (StageChapterMgr.Instance.isGetUnlockItem(StageRules.Keys[i]))
            {
                m_Keys.Add(
                    new SpriteNode(Sprites.Get("Entrance/PaintedDoor/key"), $"{StageRules.Keys[i]}") { LocalPosition = s_Keyholes[i] }
                );
            }
        }

        if (m_Keys.ChildCount == StageRules.Keys.Length)
        {
            Effects.Play("LanternLight", m_Keys, s_Middle);
        }
    }
}
