namespace Vantry.Tests.Engine;

public sealed class FigureTest : WorldTest
{
    private static readonly FigureData s_Data = new(
        [new("leg", "", 0, 0), new("head", "leg", 0, -100)],
        new("Idle", 2, "", new Swing("head.x", 0)),
        new("Lean", 1, "", new Keyframes("head.x", 0, 0, 1, 40), new Swing("leg.x", 20)),
        new("Nod", 1, "", new Swing("head.x", 60))
    );

    private readonly List<string> m_Ended = [];
    private readonly Figure m_Figure;

    public FigureTest()
    {
        Sprites.Bake("Test/head", new SKRect(-5, -5, 5, 5), static canvas => canvas.Clear(SKColors.Red));
        m_Figure = new Figure(s_Data, new FigureSkin(s_Data, "Test")) { ScaleX = -1 };
    }

    [Fact]
    public void Animations_play_in_turn_and_tell_each_end_once()
    {
        Play("Idle", loops: true);
        Add("Lean", loops: false);
        Add("Idle", loops: true);
        m_Figure.Update(1.5f);
        Assert.Equal("Idle", m_Figure.Current!.Name);
        // The next one begins when the turn ends, and gets what is left of the time.
        m_Figure.Update(0.75f);
        Assert.Equal(("Lean", 0.25f), (m_Figure.Current.Name, m_Figure.Current.TrackTime));
        m_Figure.Update(0.75f);
        m_Figure.Update(4);
        Assert.Equal("Idle", m_Figure.Current.Name);
        Assert.Equal(["Idle", "Lean", "Idle"], m_Ended);

        // What plays once stays at its end, and a handler may play the next.
        m_Ended.Clear();
        m_Figure.SetAnimation("Lean", loops: false, 0)!.Complete += _ => Play("Nod", loops: false);
        m_Figure.Update(3);
        Assert.Equal("Nod", m_Figure.Current.Name);
        m_Figure.Update(3);
        m_Figure.Update(3);
        Assert.Equal(["Nod"], m_Ended);
        Assert.Null(m_Figure.SetAnimation("Fly", loops: true));
        Assert.Equal(("Nod", 0, 1), (m_Figure.Current.Name, m_Figure.GetDuration("Fly"), m_Figure.GetDuration("Nod")));

        void Play(string name, bool loops) => m_Figure.SetAnimation(name, loops, 0)!.Complete += entry => m_Ended.Add(entry.Name);
        void Add(string name, bool loops) => m_Figure.AddAnimation(name, loops, 0)!.Complete += entry => m_Ended.Add(entry.Name);
    }

    [Fact]
    public void A_pose_goes_over_into_the_next_and_tracks_lie_over_each_other()
    {
        Assert.Equal(0, HeadX());
        m_Figure.SetAnimation("Lean", loops: false, 0);
        m_Figure.Update(0.5f);
        Assert.Equal(40, HeadX());
        m_Figure.Update(0.5f);
        Assert.Equal(60, HeadX());
        m_Figure.SetEmptyAnimation(1);
        m_Figure.Update(0.2f);
        Assert.Equal(48, HeadX());
        m_Figure.Update(1);
        Assert.Equal(0, HeadX());

        // The upper track moves only what it names.
        m_Figure.SetAnimation("Lean", loops: false, 0);
        m_Figure.SetAnimation("Nod", loops: true, 0, 1);
        m_Figure.Update(0.5f);
        Assert.Equal(80, HeadX());
        m_Figure.ScaleX = 1;
        Assert.Equal(-80, HeadX());
        m_Figure.PoseSource = new Figure(s_Data, m_Figure.Skin);
        m_Figure.PoseSource.SetAnimation("Nod", loops: true, 0);
        Assert.Equal(-60, HeadX());
        m_Figure.PoseSource = null;

        m_Figure.TimeScale = 0;
        m_Figure.SetAnimation("Idle", loops: true, 0);
        m_Figure.Update(1);
        Assert.Equal(0, m_Figure.Current!.TrackTime);
    }

    // Where the head shows when the figure stands on the middle of a map.
    private float HeadX()
    {
        Roots.World.DestroyChildren();
        Roots.World.Add(new FigureNode(m_Figure) { IsManual = true });
        using var picture = Display.Capture();
        using var pixels = picture.PeekPixels();
        int left = 0;
        int right = 99;
        while (pixels.GetPixelColor(left, 24) == SKColors.Black)
        {
            left++;
        }

        while (pixels.GetPixelColor(right, 24) == SKColors.Black)
        {
            right--;
        }

        // Four of the figure's pixels are one of the screen.
        return ((left + right + 1) / 2f - 50) * 4;
    }

    [Fact]
    public void A_crowd_moves_as_its_first_one_does()
    {
        var crowd = Enumerable
            .Range(0, 3)
            .Select(_ =>
            {
                var node = Roots.World.Add(new Node());
                node.Add(new FigureNode(new Figure(s_Data, m_Figure.Skin)));
                node.Attach(new Vantry.Game.SpineItem()).OnRegisterItem(1, forceIndependent: false, "");
                return node;
            })
            .ToArray();
        Figure Of(int i) => crowd[i].GetInChildren<FigureNode>(true)!.Figure;
        Assert.Equal([null, Of(0), Of(0)], crowd.Select((_, i) => Of(i).PoseSource));
        crowd[1].Get<Vantry.Game.SpineItem>()!.SetStateByAnimation("Opened");
        Assert.Null(Of(1).PoseSource);
        crowd[0].ActiveSelf = false;
        Assert.Null(Of(2).PoseSource);
        crowd[2].Get<Vantry.Game.SpineItem>()!.SetStateByAnimation("Opened");
        Assert.Equal(Of(1), Of(2).PoseSource);
    }

    [Fact]
    public void Figures_stand_still_and_move_on_as_they_did()
    {
        var lod = new Vantry.Game.SpineLODManager();
        var items = Enumerable
            .Range(0, 3)
            .Select(i =>
            {
                var node = Roots.World.Add(new Node());
                node.Add(new FigureNode(new Figure(s_Data, m_Figure.Skin) { TimeScale = 1 + i }));
                var item = node.Attach(new Vantry.Game.SpineItem());
                item.OnRegisterItem(7, forceIndependent: false, "");
                lod.Register(item);
                return item;
            })
            .ToArray();
        float[] Scales() => [.. items.Select(static item => item.Node.GetInChildren<FigureNode>(true)!.Figure.TimeScale)];

        lod.StopAnimation(items[2]);
        Assert.Equal([0, 2, 3], Scales());
        lod.StopAllAnimations();
        lod.StopAllAnimations();
        Assert.Equal([0, 0, 0], Scales());
        lod.ResumeAllAnimations();
        Assert.Equal([1, 2, 3], Scales());

        Vantry.Game.SpineMasterSlaveManager.SetMastersPerGroup(7, "", 2);
        Assert.Equal(items[..2], Vantry.Game.SpineMasterSlaveManager.GetMastersByGroup(7, ""));
    }
}
