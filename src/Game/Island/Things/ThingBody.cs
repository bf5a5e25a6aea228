namespace Vantry.Game;

/// <summary>
/// How items move that work or that elves play with. The single bone carries the item's picture. All movements are small and slow, because
/// there may be dozens in sight.
/// </summary>
internal static class ThingBody
{
    private static readonly Bone[] s_Bones = [new("body", "", 0, 0)];
    private static readonly FigureAnimation s_Idle = new(ElfBody.Idle, 1, "");

    // Two hops, and then a long rest.
    private static readonly FigureAnimation s_Full = new(
        "Full",
        8,
        "",
        new Keyframes("body.y", 0, 0, 0.03f, -6, 0.06f, 0, 0.08f, -3, 0.1f, 0)
    );

    private static readonly Dictionary<Categories, FigureData> s_Machines = new()
    {
        [Categories.CaiJiJi] = CreateMachine(2.8f, new Swing("body.lean", 0, 0.045f)),
        [Categories.ZhouWeiJi] = CreateMachine(
            2.4f,
            new Keyframes("body.height", 0, 0, 0.5f, 0.035f, 1, 0),
            new Keyframes("body.width", 0, 0, 0.5f, -0.02f, 1, 0)
        ),
        [Categories.DianJiJi] = CreateMachine(2.6f, new Keyframes("body.height", 0, 0, 0.12f, -0.045f, 0.24f, 0, 0.36f, -0.045f, 0.48f, 0)),
        [Categories.TianQiJi] = CreateMachine(3.8f, new Swing("body.lean", 0, 0.05f)),
        [Categories.TianQiZhaoHuan] = CreateMachine(3.2f, new Swing("body.lean", 0, 0.06f)),
    };

    // To one side and back, while the elf that plays there moves once each time.
    private static readonly FigureData s_Toy = new(
        s_Bones,
        s_Idle,
        new FigureAnimation(ElfBody.Interact, ElfTurn, "", new Keyframes("body.lean", 0, -0.07f, 1, 0.07f)),
        new FigureAnimation(ElfBody.InteractLoop, ElfTurn, "", new Keyframes("body.lean", 0, 0.07f, 1, -0.07f))
    );

    private static float ElfTurn => ElfBody.Data.Animations.First(static animation => animation.Name == ElfBody.InteractLoop).Duration;

    public static Figure Create(DRItemDef row)
    {
        var data = row.CanProduceInteractive ? s_Toy : s_Machines[row.CustomFunction];
        var figure = new Figure(data, new FigureSkin(data));
        figure.SetAnimation(ElfBody.Idle, loops: true, 0);
        return figure;
    }

    private static FigureData CreateMachine(float seconds, params Curve[] work) =>
        new(s_Bones, s_Idle, s_Full, new FigureAnimation("Work", seconds, "", work));
}
