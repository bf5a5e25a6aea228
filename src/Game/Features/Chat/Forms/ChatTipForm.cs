/*
 * Shows item help notices one at a time on a panel that slides in at the top edge, stays and
 * slides out. ShowItemHelp hands a card to the open form or opens the form with it, and both ways
 * end in SetInfoDic, which enqueues the card and calls TryToPop. While isShowing is set, new cards
 * only wait. The last delay of a notice clears the flag and calls TryToPop again, which closes the
 * form once the queue is empty.
 */
namespace Vantry.Game;

/// <summary>Shows a short notice when another player has given what the player asked for.</summary>
public sealed class ChatTipForm : UGuiForm
{
    private const float c_HiddenY = 100;
    private const float c_ShownY = -120;
    private const float c_FadeInTime = 0.75f;
    private const float c_SlideInTime = 1.13f;
    private const float c_StayTime = 3;
    private const float c_SlideOutTime = 1.47f;
    private const float c_FadeOutTime = 0.5f;

    // The notices that wait until those before them were shown.
    private readonly Queue<ChatData_ItemHelp> _dataList = [];
    private UINode bg = null!;
    private UINode itemHelpParent = null!;
    private Bar itemHelpProgress = null!;
    private bool isShowing;

    internal static void ShowItemHelp(ChatData_ItemHelp card)
    {
        if (GameEntry.UI.GetUIForm(UIFormId.ChatTipForm) is ChatTipForm { Available: true } form)
        {
            form.SetInfoDic(card);
        }
        else
        {
            GameEntry.UI.OpenUIForm(UIFormId.ChatTipForm, card);
        }
    }

    internal void SetInfoDic(ChatData_ItemHelp card)
    {
        _dataList.Enqueue(card);
        TryToPop();
    }

    protected override UINode Build() =>
        new UINode("ChatTip")
            .Stretched()
            .With(
                Ui.Box(
                        420,
                        110,
                        Ui.Card(true).Stretched(),
                        new UINode("itemHelpParent", 84, 84).As(out itemHelpParent).AtAnchor(0, 0.5f, 18),
                        new Bar(Theme.Go).As(out itemHelpProgress).Sized(280, 36).AtAnchor(1, 0.5f, -22)
                    )
                    .As(out bg)
                    .AtAnchor(0.5f, 1)
            );

    protected override void OnOpen(object? userData)
    {
        base.OnOpen(userData);
        // Apart from this line, only the end of a notice clears the flag. If it stayed true from
        // an earlier opening, TryToPop would return at once and no card would appear.
        isShowing = false;
        bg.Alpha = 0;
        _dataList.Clear();
        if (userData is ChatData_ItemHelp card)
        {
            SetInfoDic(card);
        }
    }

    private void TryToPop()
    {
        if (isShowing)
        {
            return;
        }

        if (!_dataList.TryDequeue(out var card))
        {
            Close();
            return;
        }

        isShowing = true;
        itemHelpParent.DestroyChildren();
        itemHelpParent.Add(Ui.Picture(UIExtension.GetUIEntityAssetName(card.itemId)).Stretched());
        // A quantity of 0 counts as 1 to avoid a division by zero, and the clamp keeps the bar
        // within its ends: 3 of 4 gives 0.75, 5 of 4 gives 1. The caption keeps the raw numbers.
        itemHelpProgress.FillAmount = Math.Clamp((float)card.installedNum / Math.Max(1, card.quantity), 0, 1);
        itemHelpProgress.Caption = $"{card.installedNum}/{card.quantity}";
        Slide(c_HiddenY, c_ShownY, c_SlideInTime);
        WhileOpen.Tween(0, 1, c_FadeInTime, Fade);
        // Leaving starts 1.13 + 3 = 4.13 seconds after the notice began, and the next card can
        // follow 1.47 seconds later, at 5.6.
        WhileOpen.Delay(
            c_SlideInTime + c_StayTime,
            () =>
            {
                Slide(c_ShownY, c_HiddenY, c_SlideOutTime);
                WhileOpen.Tween(1, 0, c_FadeOutTime, Fade);
                WhileOpen.Delay(
                    c_SlideOutTime,
                    () =>
                    {
                        isShowing = false;
                        TryToPop();
                    }
                );
            }
        );
    }

    private void Fade(float alpha) => bg.Alpha = alpha;

    private void Slide(float from, float to, float seconds) =>
        WhileOpen.Tween(from, to, seconds, y => bg.AnchoredPosition = new Vector2(0, y));
}
