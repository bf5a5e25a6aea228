/*
 * Holds two windows of the bingo event: one for a single order and one for the rules. The order
 * window is built once with empty nodes, which OnOpen fills from a BingoPopFormParams. Its button
 * either runs the caller's callback or leads to ways of getting the item, depending on isReady.
 * The rules window is static text and takes no data.
 */
namespace Vantry.Game;

/// <param name="isReady">Whether the player has all items of the order.</param>
public sealed record BingoPopFormParams(int itemID, int itemCount, bool isReady, Action OnClickConfirm);

/// <summary>Shows an order and the button that delivers it.</summary>
public sealed class BingoPopForm : UGuiForm
{
    private UINode itemParent = null!;
    private Text m_Name = null!;
    private TextButton m_BtnConfirm = null!;
    /// <summary>
    /// Set by OnOpen and read by the button, so it is null only before the first opening.
    /// </summary>
    private BingoPopFormParams? param;

    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("UI/Bingo/Order"),
                    480,
                    420,
                    Ui.Column(
                        new UINode("ItemParent").As(out itemParent).Sized(0, 150),
                        Ui.Text("", Role.Heading, 0.5f).As(out m_Name).Sized(0, 40),
                        Ui.Box(
                                0,
                                84,
                                Ui.Button("", Theme.Buy, OnClickConfirm)
                                    .Named("BtnConfirm")
                                    .As(out m_BtnConfirm)
                                    .Sized(280, 76)
                                    .AtAnchor(0.5f, 0.5f)
                            )
                            .Sized(0, 84)
                    ),
                    Close
                )
                .AtAnchor(0.5f, 0.5f)
        );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // The caller must pass a BingoPopFormParams; another type fails in the cast, and null
        // fails at the first use below.
        param = (BingoPopFormParams)userData!;
        // Emptied first, so that opening the form again doesn't stack the new item on the former
        // one.
        itemParent.DestroyChildren();
        itemParent.Add(UIExtension.Gift(new CommonRewardInfo(param.itemID, param.itemCount), 130).AtAnchor(0.5f, 0.5f));
        m_Name.Value = GameResourceMgr.GetResourceName(param.itemID);
        // Label and colour follow the same flag as OnClickConfirm, so that the button announces
        // what it will do.
        m_BtnConfirm.Label = Texts.Get(param.isReady ? "UI/Bingo/HandIn" : "UI/Bingo/LookForIt");
        m_BtnConfirm.Color = param.isReady ? Theme.Buy : Theme.Go;
    }

    private void OnClickConfirm()
    {
        // Kept in a local before closing, so that the rest of the method doesn't depend on the
        // field. The form closes first, and the callback or the next form runs after that.
        var order = param!;
        Close();
        if (order.isReady)
        {
            order.OnClickConfirm();
        }
        else
        {
            GameEntry.UI.OpenItemAccessForm(order.itemID);
        }
    }
}

/// <summary>Shows the rules of the cards.</summary>
public sealed class BingoRuleForm : UGuiForm
{
    /// <summary>
    /// The numbers 1 to 3 each give a title and a paragraph, so the column gets six texts in the
    /// order Title1, Content1, Title2 and so on. A fourth rule needs both of its texts and a longer
    /// range.
    /// </summary>
    protected override UINode Build() =>
        AnimatePanel(
            Ui.Window(
                    Texts.Get("Common/Btn/How"),
                    620,
                    620,
                    Ui.Column([
                        .. Enumerable
                            .Range(1, 3)
                            .SelectMany(static i =>
                                (UINode[])
                                    [
                                        Ui.Text(Texts.Get($"UI/BingoHelp/Title{i}"), Role.Heading),
                                        Ui.Paragraph(Texts.Get($"UI/BingoHelp/Content{i}"), Role.Note),
                                    ]
                            ),
                    ]),
                    Close
                )
                .FitHeight(300, 900)
                .AtAnchor(0.5f, 0.5f)
        );
}
