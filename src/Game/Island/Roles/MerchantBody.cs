namespace Vantry.Game;

/// <summary>The animations of the travelling merchant, who dozes until there is something to sell.</summary>
public static class MerchantBody
{
    public const string Empty = "Empty";

    private static readonly FigureData s_Data = new(
        AvatarBody.Data.Bones,
        [
            .. AvatarBody.Data.Animations,
            new FigureAnimation(
                Empty,
                3.4f,
                "asleep",
                new Hops("root.y", 1),
                new Swing("body", 4, 1.5f),
                new Swing("head", 12, 4, 0.1f),
                new Swing("hair", 0, 3, 0.2f),
                new Swing("armF", 8, 2),
                new Swing("armB", -6, 2)
            ),
        ]
    );

    public static Figure Create()
    {
        var figure = new Figure(s_Data, new FigureSkin(s_Data, "Cloth/Merchant"));
        figure.SetAnimation(ElfBody.Idle, loops: true, 0);
        return figure;
    }
}
